/*
 * Describes the messages exchanged about teleporting, moving, creature drops, collecting and
 * emotions. Each struct is one family, written once as a template over Side, so the end it is
 * built for decides its base class and COMPILE_FAMILY can build it for ClientSide. A REQUEST lists
 * the fields sent and then those of its answer, while a NOTIFICATION has one list and no answer.
 * The parentheses round each list keep its commas from splitting the macro's arguments.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Areas.h"
#include "network/records/Channels.h"
#include "network/records/Decks.h"
#include "network/records/Drops.h"
#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "network/records/Quests.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct TeleportProtocol : Side::Family {
    FAMILY(Teleport, 0xD89F6692);
    /* The teleportId here is also a field of Teleport, BeginTeleport, EndTeleport, BeginAppear and
       EndAppear, which lets one teleport be followed through all of them. */
    REQUEST(LoadEnd, (int64_t teleportId), (TeleportResultCode resultCode));
    /* areaId may be left out, and then only the master area is named. */
    REQUEST(TeleportToArea, (int64_t masterAreaId, std::optional<int64_t> areaId),
            (TeleportToAreaResultCode resultCode));
    REQUEST(SwitchChannel, (int64_t masterAreaId, int32_t channelNumber),
            (SwitchChannelResultCode resultCode));
    REQUEST(TeleportByWarpPoint, (int64_t id), (TeleportByWarpPointResultCode resultCode));
    /* Quest and resource are optional both ways, so check the answer's two optionals before
       reading them, whatever the result code. */
    REQUEST(TeleportByFriendWarp,
            (int64_t targetCharacterId, TeleportByFriendWarpPattern pattern,
             std::optional<int64_t> masterQuestId, std::optional<QuestAcceptanceResource> acceptanceResource),
            (TeleportByFriendWarpResultCode resultCode, std::optional<AcceptingQuest> acceptingQuest,
             std::optional<QuestAcceptanceResourceResult> acceptanceResourceResult));
    NOTIFICATION(Teleport, (int64_t teleportId, int64_t masterAreaId));
    NOTIFICATION(BeginTeleport,
                 (int64_t teleportId, int64_t areaId, int64_t masterAreaId, int32_t channelNumber));
    NOTIFICATION(EndTeleport, (int64_t teleportId));
    /* Unlike the single Appear messages, this one has no areaId: it is tied to its teleport by
       teleportId. */
    NOTIFICATION(BeginAppear, (int64_t teleportId, GmclAppearPlayer ownPlayer));
    NOTIFICATION(AppearPlayer, (int64_t areaId, GmclAppearPlayer player));
    NOTIFICATION(AppearCreature,
                 (int64_t areaId, GmclAppearCreature creature, std::optional<int32_t> capacity));
    NOTIFICATION(AppearCollectObject, (int64_t areaId, GmclAppearCollectObject collectObject));
    NOTIFICATION(AppearAreaWarpPoint, (int64_t areaId, GmclAreaWarpPoint areaWarpPoint));
    NOTIFICATION(AppearNpc, (int64_t areaId, GmclAppearNpc npc));
    NOTIFICATION(EndAppear, (int64_t teleportId));
    /* Only an id is given, not the kind of thing, so the receiver has to find out for itself what
       is leaving. */
    NOTIFICATION(Disappear, (int64_t areaId, int64_t id));
    NOTIFICATION(UpdateAreaWarpPoint, (int64_t id, GmclAreaWarpPointVariable variable));
};

template <class Side>
struct MoveProtocol : Side::Family {
    FAMILY(Move, 0xAF0222C8);
    REQUEST(BeginMoveUnit, (GmclPosition nowPosition, std::vector<GmclPosition> targetPosition),
            (MoveResult resultCode, float speed, std::vector<GmclPosition> posList));
    /* One straight piece from start to end, where BeginMoveUnit deals in whole lists of positions. */
    NOTIFICATION(MoveUnit, (int64_t characterId, float speed, GmclPosition startPos, GmclPosition endPos));
};

template <class Side>
struct CreatureProtocol : Side::Family {
    FAMILY(Creature, 0x862954F8);
    NOTIFICATION(CreatureDrop,
                 (int64_t creatureId, int64_t masterCreatureId, GmclPosition position,
                  std::vector<GmclDropItem> dropItems, std::vector<GmclDropExperience> dropExperiences,
                  std::vector<ObtainedItemSet> obtainedItemSets));
};

template <class Side>
struct CollectProtocol : Side::Family {
    FAMILY(Collect, 0x8D857DB3);
    REQUEST(CollectBegin, (int64_t collectObjectId), (CollectBeginRequestResult resultCode));
    REQUEST(CollectEnd, (), (CollectEndRequestResult resultCode));
    /* Shares its name with the request above but also tells which character is collecting. */
    NOTIFICATION(CollectBegin, (int64_t charactorId, int64_t collectObjectId));
    NOTIFICATION(CollectEnd, (int64_t charactorId));
    NOTIFICATION(CollectResult, (std::vector<ObtainedItemSet> obtainedItemSets, GmclCollectTool collectTool));
    NOTIFICATION(CollectGet, (int64_t characterId, Rarity rarelity));
    NOTIFICATION(CollectTools, (std::vector<GmclCollectTool> collectTools));
};

template <class Side>
struct EmotionProtocol : Side::Family {
    FAMILY(Emotion, 0xD0072086);
    REQUEST(UseEmotion, (int64_t masterEmotionId), (UseEmotionRequestResult result));
    NOTIFICATION(ExecuteEmotion, (int64_t unitId, Emotion emotion));
    NOTIFICATION(ExecutingEmotion, (int64_t unitId, Emotion emotion));
    NOTIFICATION(EmotionList, (std::vector<Emotion> emotions));
};

}

/* Each name must have a struct called name plus Protocol, since COMPILE_FAMILY pastes the two
   together. */
#define FIELD_FAMILIES Teleport, Move, Creature, Collect, Emotion
