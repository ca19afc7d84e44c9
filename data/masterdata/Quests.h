/*
 * Holds the master data of quests as tables of plain rows: quests and their groups, targets and
 * rewards, and the conditions and schedules around them. Rows refer to one another by id, so
 * following a link means a lookup in the other table. Several tables own a private RowsBy keyed on
 * one column and pass it items on each call; All gives the matching rows and First just one.
 * Acceptance conditions take two steps, from quest to condition to targets, and a random quest
 * leads from its schedule row to a reward group.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/masterdata/QuestMaps.h"
#include "network/records/Items.h"
#include "network/records/Quests.h"
#include "network/records/Schedules.h"
#include "platform/core/Date.h"

namespace Data {

struct QuestTable : DataTable<QuestTable> {
    struct Quest {
        // Other tables refer to this id: QuestRewardTable and QuestRegulationTable use it as their
        // own ID, the random quest schedule as RandomQuestId.
        int32_t ID = 0;
        int32_t CharacterIconId = 0;
        std::vector<int32_t> FailureQuestEventIds;
        int32_t FirstSkitId = 0;
        std::string Name;
        std::string QuestDescriptor;
        int32_t QuestGroupId = 0;
        // Inside this struct the member takes over the name of its type, so the type has to be
        // written with Types::. The braces start it at 0 instead of leaving it undefined.
        Types::QuestKind QuestKind{};
        int32_t SkitId = 0;
        int32_t StartAreaId = 0;
        std::vector<int32_t> SuccessQuestEventIds;
        int32_t SuccessSkitId = 0;
        int32_t TimeLimitSecond = 0;
        bool TimeLimitHighlighting = false;
        int32_t ClearCharacterIconId = 0;
        int32_t ResultCharacterIconId = 0;
        int32_t ContinuousCharacterIconId = 0;
        bool ForcedReturnFlag = false;
        bool QuestResultUnreacceptable = false;
        std::string QuestClearComment;
        std::string QuestRewardComment;
        std::string QuestRemarks;
        int32_t CountDownTime = 0;
        int32_t MusicId = -1;  // row of MusicTrackTable; negative for none
        int32_t QuestContinueCount = 0;
        Types::QuestContinueResourceKind QuestContinueResourcesKind{};
        int32_t QuestContinueResourcesId = 0;
        int32_t QuestContinueCost = 0;
        Types::QuestAcceptanceResourceKind QuestAcceptanceResourcesKind{};
        int32_t QuestAcceptanceResourcesId = 0;
        int32_t QuestAcceptanceCost = 0;
        bool CannotFriendWarpFlag = false;
        bool RandomQuestFlag = false;
        // These take the place of what the quest map says of the quest's node, where they are set.
        QuestMapLayoutTable::NodeKind NodeKind = QuestMapLayoutTable::NoSetting;
        // The ids from here on start at 0. NodeKind cannot do the same, as 0 is already Regular
        // there, and starts at NoSetting (999) instead.
        int32_t NodeAreaId = 0;
        int32_t NodeBackgroundId = 0;
        int32_t NodeSymbolIconId = 0;
        int32_t NodeNpcSymbolIconId = 0;
        // A bool has no third state for "not set": false is the default as well as a plain no, so
        // only true can be told from a row that says nothing.
        bool NodeHideNpcIcon = false;
        bool NodeHideQuestName = false;
        int32_t NodeLockIconId = 0;
        // A new column has to be listed here as well as declared. The description in RowType.cpp
        // takes names and offsets from this list, so a column left out is unknown to it.
        FIELDS(ID, CharacterIconId, FailureQuestEventIds, FirstSkitId, Name, QuestDescriptor, QuestGroupId,
               QuestKind, SkitId, StartAreaId, SuccessQuestEventIds, SuccessSkitId, TimeLimitSecond,
               TimeLimitHighlighting, ClearCharacterIconId, ResultCharacterIconId, ContinuousCharacterIconId,
               ForcedReturnFlag, QuestResultUnreacceptable, QuestClearComment, QuestRewardComment,
               QuestRemarks, CountDownTime, MusicId, QuestContinueCount, QuestContinueResourcesKind,
               QuestContinueResourcesId, QuestContinueCost, QuestAcceptanceResourcesKind,
               QuestAcceptanceResourcesId, QuestAcceptanceCost, CannotFriendWarpFlag, RandomQuestFlag,
               NodeKind, NodeAreaId, NodeBackgroundId, NodeSymbolIconId, NodeNpcSymbolIconId, NodeHideNpcIcon,
               NodeHideQuestName, NodeLockIconId);
    };

    std::vector<Quest> items;
    FIELDS(items);

    // The quests of a group, in stored order.
    auto TryFindQuestGroup(int32_t masterQuestGroupId) const {
        return _questGroups.All(items, masterQuestGroupId);
    }

  private:
    // Keyed by QuestGroupId, which many quests share, unlike ID. It stands outside FIELDS because
    // it is a means of lookup and not a column.
    RowsBy<Quest, int32_t> _questGroups{&Quest::QuestGroupId};
};

// Quest groups (chapters) as the quest board lists them.
struct ExcelQuestGroupTable : DataTable<ExcelQuestGroupTable> {
    struct QuestGroup {
        // QuestTable, QuestGroupReleaseConditionTable and ExcelRandomQuestScheduleTable refer to a
        // group by this id, as QuestGroupId.
        int32_t ID = 0;
        std::string ChapterNumber;
        std::string ChapterTitle;
        Types::QuestGroupCategory Category{};
        int32_t QuestMapId = 0;  // row of QuestMapLayoutTable
        int32_t QuestBoardThumbnailViewPriority = 0;
        std::vector<int32_t> PreconditionQuestIds;
        bool DisplayOnUnreleased = false;
        bool CloseFlag = false;
        FIELDS(ID, ChapterNumber, ChapterTitle, Category, QuestMapId, QuestBoardThumbnailViewPriority,
               PreconditionQuestIds, DisplayOnUnreleased, CloseFlag);
    };

    std::vector<QuestGroup> items;
    FIELDS(items);
};

// Quest targets: what has to happen, how often and where.
struct ExcelQuestEventTable : DataTable<ExcelQuestEventTable> {
    struct QuestEvent {
        int32_t ID = 0;
        Types::QuestEventTriggerKind TriggerKind{};
        int32_t TargetId = 0;
        std::string TargetTag;
        std::string TargetText;
        Types::ItemCategory ItemCategory{};
        // 64 bits wide, unlike the field of the same name in the acceptance targets, so a goal
        // above 2,147,483,647 fits.
        int64_t NecessaryProgress = 0;
        int32_t DestinationArea = 0;
        // Only X and Z are held, so a height has to come from elsewhere. RowType keeps double
        // apart from float, so changing the type here also changes how the column is described.
        double DestinationPointX = 0;
        double DestinationPointZ = 0;
        int32_t TargetPointId = 0;
        FIELDS(ID, TriggerKind, TargetId, TargetTag, TargetText, ItemCategory, NecessaryProgress,
               DestinationArea, DestinationPointX, DestinationPointZ, TargetPointId);
    };

    std::vector<QuestEvent> items;
    FIELDS(items);
};

// Rewards of a quest for its first, second, ... clear.
struct QuestRewardTable : DataTable<QuestRewardTable> {
    struct Reward {
        int32_t RewardAmount = 0;
        Types::ItemCategory RewardCategory{};
        // To be read together with RewardCategory; the number alone does not tell what is given.
        int32_t RewardId = 0;
        FIELDS(RewardAmount, RewardCategory, RewardId);
    };

    struct QuestClearReward {
        int32_t ClearCount = 0;
        std::vector<Reward> Rewards;
        FIELDS(ClearCount, Rewards);
    };

    struct QuestRewards {
        int32_t ID = 0;  // the quest's ID
        // One row holds all the clears of a quest, each with its own list.
        // ExcelRandomQuestRewardTable is flat instead, with one row per reward.
        std::vector<QuestClearReward> ClearRewards;
        FIELDS(ID, ClearRewards);
    };

    std::vector<QuestRewards> items;
    FIELDS(items);

    // None when nothing is given for that clear.
    const QuestClearReward* TryFindQuestClearReward(int32_t id, int32_t clearCount) const {
        // An id without a row gives a default row, whose ClearRewards is empty, so the search ends
        // in none instead of failing. The count has to match exactly: with entries for clears 1
        // and 3, asking for 2 finds nothing, not the entry for 1.
        return FirstWith(FindOrDefault(id).ClearRewards, &QuestClearReward::ClearCount, clearCount);
    }
};

// Whether the menu can be opened during a quest.
struct QuestRegulationTable : DataTable<QuestRegulationTable> {
    struct QuestRegulation {
        int32_t ID = 0;  // the quest's ID
        // False here is not the same as a quest without a row: for the latter the lookup yields no
        // row at all, and the caller has to decide what holds.
        bool MenuEnable = false;
        FIELDS(ID, MenuEnable);
    };

    std::vector<QuestRegulation> items;
    FIELDS(items);

    // Gives a range and not a pointer, even though the key is ID itself, so the caller has to loop
    // or take the first row.
    auto TryFindQuestRegulation(int32_t masterQuestId) const { return _ofQuest.All(items, masterQuestId); }

  private:
    RowsBy<QuestRegulation, int32_t> _ofQuest{&QuestRegulation::ID};
};

// Texts of the story scenes.
struct ExcelSkitTextTable : DataTable<ExcelSkitTextTable> {
    struct SkitText {
        int32_t ID = 0;
        std::string Text;
        FIELDS(ID, Text);
    };

    std::vector<SkitText> items;
    FIELDS(items);
};

// Menu contents that clearing a quest opens.
struct ExcelReleaseContentTable : DataTable<ExcelReleaseContentTable> {
    struct ReleaseContent {
        int32_t ID = 0;
        // This table declares no RowsBy for the quest, unlike the condition tables, so the
        // contents that a quest opens have to be picked out of items.
        int32_t MasterQuestId = 0;
        Types::ContentCategory Content{};
        FIELDS(ID, MasterQuestId, Content);
    };

    std::vector<ReleaseContent> items;
    FIELDS(items);
};

// Whether a quest asks for all or for one of its acceptance targets.
struct QuestAcceptanceConditionTable : DataTable<QuestAcceptanceConditionTable> {
    struct QuestAcceptanceCondition {
        // The acceptance targets point to this id and not to the quest. For quest 100 whose
        // condition has ID 7, the targets are the rows with QuestAcceptanceConditionId 7; looking
        // them up with 100 would give those of another condition or none.
        int32_t ID = 0;
        int32_t QuestId = 0;
        Types::QuestAcceptanceConditionOperator Operator{};
        FIELDS(ID, QuestId, Operator);
    };

    std::vector<QuestAcceptanceCondition> items;
    FIELDS(items);

    const QuestAcceptanceCondition* TryFindQuestAcceptanceCondition(int32_t masterQuestId) const {
        // Takes the first row only, as one operator has to decide for the whole quest; a second
        // row for the same quest would go unnoticed.
        return _ofQuest.First(items, masterQuestId);
    }

  private:
    RowsBy<QuestAcceptanceCondition, int32_t> _ofQuest{&QuestAcceptanceCondition::QuestId};
};

// Acceptance targets: the job or job level that a quest asks for.
struct QuestAcceptanceConditionTargetTable : DataTable<QuestAcceptanceConditionTargetTable> {
    struct QuestAcceptanceConditionTarget {
        int32_t ID = 0;
        int32_t QuestAcceptanceConditionId = 0;
        Types::QuestAcceptanceConditionReason Reason{};
        int32_t TargetId = 0;
        int32_t NecessaryProgress = 0;
        std::string Description;
        FIELDS(ID, QuestAcceptanceConditionId, Reason, TargetId, NecessaryProgress, Description);
    };

    std::vector<QuestAcceptanceConditionTarget> items;
    FIELDS(items);

    // Expects the ID of a QuestAcceptanceCondition row, so TryFindQuestAcceptanceCondition has to
    // come first and its null result has to be handled.
    auto TryFindQuestAcceptanceConditionTargets(int32_t questAcceptanceConditionId) const {
        return _ofCondition.All(items, questAcceptanceConditionId);
    }

  private:
    RowsBy<QuestAcceptanceConditionTarget, int32_t> _ofCondition{
        &QuestAcceptanceConditionTarget::QuestAcceptanceConditionId};
};

// Quests that have to be cleared before a quest opens.
struct QuestReleaseConditionTable : DataTable<QuestReleaseConditionTable> {
    struct QuestReleaseCondition {
        int32_t ID = 0;
        int32_t QuestId = 0;
        std::string Description;
        Types::QuestReleaseConditionReason Reason{};
        std::vector<int32_t> TargetIds;
        FIELDS(ID, QuestId, Description, Reason, TargetIds);
    };

    std::vector<QuestReleaseCondition> items;
    FIELDS(items);

    // A quest may have several rows, each with its own Description, Reason and TargetIds. How they
    // combine is not decided here but by the caller.
    auto TryFindQuestReleaseCondition(int32_t masterQuestId) const {
        return _ofQuest.All(items, masterQuestId);
    }

  private:
    RowsBy<QuestReleaseCondition, int32_t> _ofQuest{&QuestReleaseCondition::QuestId};
};

// Quests that have to be cleared before a quest group opens.
struct QuestGroupReleaseConditionTable : DataTable<QuestGroupReleaseConditionTable> {
    struct QuestGroupReleaseCondition {
        int32_t ID = 0;
        int32_t QuestGroupId = 0;
        std::string Description;
        Types::QuestReleaseConditionReason Reason{};
        std::vector<int32_t> TargetIds;
        FIELDS(ID, QuestGroupId, Description, Reason, TargetIds);
    };

    std::vector<QuestGroupReleaseCondition> items;
    FIELDS(items);

    // Takes a group id where the table above takes a quest id. Both are plain int32_t, so the
    // compiler does not notice when they are swapped.
    auto TryFindQuestGroupReleaseCondition(int32_t masterQuestGroupId) const {
        return _ofGroup.All(items, masterQuestGroupId);
    }

  private:
    RowsBy<QuestGroupReleaseCondition, int32_t> _ofGroup{&QuestGroupReleaseCondition::QuestGroupId};
};

// When a random quest is drawn anew, and which reward group then holds.
struct ExcelRandomQuestScheduleTable : DataTable<ExcelRandomQuestScheduleTable> {
    struct RandomQuestSchedule {
        int32_t ID = 0;             // the new mark of the quest board looks for the quest group's
        int32_t RandomQuestId = 0;  // the random quest's ID in QuestTable
        std::string Name;
        int32_t QuestGroupId = 0;
        // Raw ticks, to be passed through ScheduleUtility::TickTimeToDateTime before it is
        // compared with a calendar time.
        int64_t LotteryDate = 0;  // date
        // Matches LotId in ExcelRandomQuestLotTable, where several rows can share one lot.
        int32_t LotId = 0;
        // The key for ExcelRandomQuestRewardTable::TryFindReward. It can differ from one draw to
        // the next, so take it from the row that holds now.
        int32_t RewardGroupId = 0;
        FIELDS(ID, RandomQuestId, Name, QuestGroupId, LotteryDate, LotId, RewardGroupId);
    };

    std::vector<RandomQuestSchedule> items;
    FIELDS(items);

    // Gives the first stored row whatever its date, possibly one long past or still to come. For
    // what depends on the day, use TryFindRandomQuestNow.
    const RandomQuestSchedule* TryFindRandomQuest(int32_t randomQuestId) const {
        return _ofQuest.First(items, randomQuestId);
    }
    // What holds today, in Japan.
    const RandomQuestSchedule* TryFindRandomQuestNow(int32_t randomQuestId) const;
    // The time of day in checkDateTime does not matter, since it is cut to the start of its day:
    // each moment of the 5th asks for a draw on the 6th. A draw later on the 5th itself does not
    // count.
    bool IsExistsTomorrowLottery(int32_t randomQuestId, const Platform::CalendarTime& checkDateTime) const;

  private:
    // Serves all three lookups above; two of them go through every row of the quest, as the dates
    // decide there.
    RowsBy<RandomQuestSchedule, int32_t> _ofQuest{&RandomQuestSchedule::RandomQuestId};
};

// Quests that a random quest can draw. The client does not read them.
struct ExcelRandomQuestLotTable : DataTable<ExcelRandomQuestLotTable> {
    struct RandomQuestLot {
        int32_t ID = 0;
        int32_t LotId = 0;
        int32_t QuestId = 0;
        int32_t Probability = 0;
        // Types::Quest is another type than QuestTable::Quest, despite the shared name.
        std::vector<Types::Quest> Quests;
        FIELDS(ID, LotId, QuestId, Probability, Quests);
    };

    std::vector<RandomQuestLot> items;
    FIELDS(items);
};

// Rewards of random quests, by reward group.
struct ExcelRandomQuestRewardTable : DataTable<ExcelRandomQuestRewardTable> {
    struct RandomQuestReward {
        int32_t ID = 0;
        int32_t RewardGroupId = 0;
        int32_t ClearCount = 0;
        Types::ItemCategory RewardCategory{};
        int32_t RewardId = 0;
        int32_t RewardAmount = 0;
        FIELDS(ID, RewardGroupId, ClearCount, RewardCategory, RewardId, RewardAmount);
    };

    std::vector<RandomQuestReward> items;
    FIELDS(items);

    // Does not filter by ClearCount: the result mixes the rewards of all clears in the group, and
    // the caller has to pick those of the clear in question.
    auto TryFindReward(int32_t rewardGroupId) const { return _ofGroup.All(items, rewardGroupId); }

  private:
    RowsBy<RandomQuestReward, int32_t> _ofGroup{&RandomQuestReward::RewardGroupId};
};

}
