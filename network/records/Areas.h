#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// The side that a unit faces.
ENUM(Angle, (Right, 0), (Left, 1));

struct GmclPosition {
    float X = 0;
    float Y = 0;
    float Z = 0;
    Types::Angle Angle{};
    FIELDS(X, Y, Z, Angle);
};

ENUM(MoveResult, (Success, 0), (PathPartialSuccess, 1), (FindNearCoordinate, 2), (NotMoveState, 3),
     (MovePathFailed, 4), (MoveLimitFailured, 5));

// What players and creatures have in common when they appear.
struct GmclAppearUnit {
    int64_t Id = 0;
    std::string Name;
    int32_t Level = 0;
    GmclPosition Position;
    int64_t GroupId = 0;
    FIELDS(Id, Name, Level, Position, GroupId);
};

struct GmclAppearPlayer {
    GmclAppearUnit Unit;
    int64_t MasterJobId = 0;
    Types::Avatar Avatar;
    FIELDS(Unit, MasterJobId, Avatar);
};

struct GmclAppearNpc {
    int64_t Id = 0;
    GmclPosition Position;
    int64_t MasterNpcId = 0;
    FIELDS(Id, Position, MasterNpcId);
};

struct GmclAnima {
    Element AnimaElement{};
    int64_t AnimaCount = 0;
    FIELDS(AnimaElement, AnimaCount);
};

struct GmclAppearCreature {
    GmclAppearUnit Unit;
    std::vector<GmclAnima> Animas;
    int64_t MasterCreatureId = 0;
    FIELDS(Unit, Animas, MasterCreatureId);
};

// A summoned servant.
struct ServantInformation {
    int64_t ServantId = 0;
    int64_t ServantMasterId = 0;
    FIELDS(ServantId, ServantMasterId);
};

// A line to cross, or a button with an arrow.
ENUM(WarpPointType, (Line, 0), (ButtonLeft, 1), (ButtonRignt, 2), (ButtonUp, 3), (ButtonDown, 4));

// Where the picture of a warp point stands, seen from the warp point.
struct GmclWarpPointVisualOffset {
    float X = 0;
    float Y = 0;
    float Z = 0;
    FIELDS(X, Y, Z);
};

struct GmclAreaWarpPointVariable {
    bool Enable = false;
    FIELDS(Enable);
};

// A way out of the area.
struct GmclAreaWarpPoint {
    int64_t Id = 0;
    GmclPosition Position;
    float Width = 0;
    float Heigh = 0;
    WarpPointType Type{};
    GmclWarpPointVisualOffset VisualOffset;
    int64_t DestinationMasterAreaId = 0;
    GmclAreaWarpPointVariable Variable;
    FIELDS(Id, Position, Width, Heigh, Type, VisualOffset, DestinationMasterAreaId, Variable);
};

ENUM(TeleportResultCode, (SUCCESS, 0), (FAILURE, 1));
ENUM(TeleportToAreaResultCode, (Success, 0), (NotFound, 1), (Busy, 2), (BadRequest, 3));
ENUM(TeleportByWarpPointResultCode, (Success, 0), (Failure, 1));

// What becomes of quests when a character warps to a friend.
ENUM(TeleportByFriendWarpPattern, (QuestChaseWarp, 0), (QuestRetire, 1), (QuestRetireAndChaseWarp, 2),
     (QuestAcceptAndWarp, 3), (TownChannelWarp, 4));

ENUM(TeleportByFriendWarpResultCode, (Success, 0), (Failure, 1000), (TargetLogout, 1001),
     (DifferentQuest, 1002), (NotInTown, 1003), (QuestAcceptFailure, 2001), (InvalidQuestCondition, 2002),
     (NotEnoughQuestCost, 2003), (NotReleaseWarpArea, 2004), (NotReleaseQuest, 2005),
     (WarpProhibitionQuest, 2006), (UnallowedQuestKind, 2007), (UnallowedQuestState, 2008),
     (QuestNotPlayable, 2009), (QuestContentStop, 2010), (LottedDifferentQuest, 2011), (ChannelFully, 3001),
     (IsBattling, 3002), (IsCollecting, 3003));

}
