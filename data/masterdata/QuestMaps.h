#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "platform/core/Enum.h"

namespace Data {

// Quest maps: background, groups of nodes, bends of the links between the nodes.
struct QuestMapLayoutTable : DataTable<QuestMapLayoutTable> {
    struct QuestMapBackGround {
        std::string LeftSpritePath;
        std::string CenterSpritePath;
        std::string RightSpritePath;
        std::string LoopTexturePath;
        FIELDS(LeftSpritePath, CenterSpritePath, RightSpritePath, LoopTexturePath);
    };

    ENUM(RouteKind, (Main, 0), (Sub, 1));

    ENUM(NodeKind, (Regular, 0), (Start, 1), (Goal, 2), (Scenario, 3), (Boss, 4), (Tutorial, 5), (Lecture, 6),
         (Reward, 7), (GetJob, 8), (Guide, 9), (Warp, 10), (Search, 11), (Event, 12), (General, 13));

    ENUM(GeneralNodeKind, (None, 0), (Shop, 1), (Gacha, 2));

    struct QuestMapLayoutNode {
        int32_t QuestId = 0;  // negative for a node without a quest
        std::vector<int32_t> ArrivalQuestIds;
        QuestMapLayoutTable::NodeKind NodeKind{};
        QuestMapLayoutTable::GeneralNodeKind GeneralNodeKind{};
        int32_t GeneralMasterId = 0;
        int32_t BackgroundIconId = 0;
        int32_t AreaIconId = 0;
        int32_t SymbolIconId = 0;
        int32_t NpcSymbolIconId = 0;
        bool IsHideNpcIconUse = false;
        int32_t LockIconId = 0;
        int32_t PositionX = 0;
        int32_t PositionY = 0;
        bool IsNeedRate = false;
        bool IsHideQuestName = false;
        FIELDS(QuestId, ArrivalQuestIds, NodeKind, GeneralNodeKind, GeneralMasterId, BackgroundIconId,
               AreaIconId, SymbolIconId, NpcSymbolIconId, IsHideNpcIconUse, LockIconId, PositionX, PositionY,
               IsNeedRate, IsHideQuestName);
    };

    struct QuestMapLayoutGroup {
        int32_t GroupId = 0;
        QuestMapLayoutTable::RouteKind RouteKind{};
        std::vector<int32_t> ArrivalQuestIds;
        std::vector<int32_t> ArrivalMissionIds;
        std::vector<QuestMapLayoutNode> Nodes;
        FIELDS(GroupId, RouteKind, ArrivalQuestIds, ArrivalMissionIds, Nodes);
    };

    struct QuestMapLayoutCurve {
        int32_t PreviousQuestId = 0;
        int32_t NextQuestIds = 0;  // one quest id, despite the name
        std::vector<glm::vec2> Positions;
        FIELDS(PreviousQuestId, NextQuestIds, Positions);
    };

    struct QuestMapLayout {
        int32_t ID = 0;
        std::string ThumbnailSpritePath;
        QuestMapBackGround Background;
        std::vector<QuestMapLayoutGroup> Groups;
        std::vector<QuestMapLayoutCurve> Curves;
        std::vector<int64_t> RandomQuestLotList;  // dates
        FIELDS(ID, ThumbnailSpritePath, Background, Groups, Curves, RandomQuestLotList);

        const QuestMapLayoutNode* FindNode(int32_t masterQuestId) const;
    };

    std::vector<QuestMapLayout> items;
    FIELDS(items);

    // What rows hold where there is no kind.
    static constexpr NodeKind InvalidNodeKind = NodeKind(-1);
    static constexpr NodeKind NoSetting = NodeKind(999);
    static bool IsValidNodeKind(NodeKind kind) { return kind != InvalidNodeKind && kind != NoSetting; }
    // In any letter case. NoSetting for an empty text, InvalidNodeKind for an unknown one.
    static NodeKind ChangeStringToNodeKind(std::string_view nodeKindString);
};

// Backgrounds of the nodes of a quest map.
struct QuestMapIconBackgroundTable : DataTable<QuestMapIconBackgroundTable> {
    struct QuestMapIconBackground {
        int32_t ID = 0;
        std::string IconImagePath;
        std::string Bright00ImagePath;
        std::string Bright01ImagePath;
        FIELDS(ID, IconImagePath, Bright00ImagePath, Bright01ImagePath);
    };

    std::vector<QuestMapIconBackground> items;
    FIELDS(items);
};

// Symbols on the nodes of a quest map.
struct QuestMapIconSymbolTable : DataTable<QuestMapIconSymbolTable> {
    ENUM(SymbolType, (None, 0), (HideNpcIcon, 1));

    struct QuestMapIconSymbol {
        int32_t ID = 0;
        std::string IconImagePath;
        glm::vec2 Offset;
        bool IsScaleAnimation = false;
        QuestMapIconSymbolTable::SymbolType SymbolType{};
        FIELDS(ID, IconImagePath, Offset, IsScaleAnimation, SymbolType);
    };

    std::vector<QuestMapIconSymbol> items;
    FIELDS(items);

    // The log tells of a type that no row has, and the answer is -1.
    int32_t FindOverrideSymbolId(SymbolType type) const;
    int32_t GetHideNpcIconId() const { return FindOverrideSymbolId(SymbolType::HideNpcIcon); }
};

// Lock animations of the nodes of a quest map.
struct QuestMapIconLockTable : DataTable<QuestMapIconLockTable> {
    struct QuestMapIconLock {
        int32_t ID = 0;
        std::string EntryAnimationName;
        std::string UnlockAnimationName;
        FIELDS(ID, EntryAnimationName, UnlockAnimationName);
    };

    std::vector<QuestMapIconLock> items;
    FIELDS(items);
};

}
