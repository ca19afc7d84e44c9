/*
 * Follows a quest from the board to its end: the groups and their conditions, the price of taking
 * it, the accepted quest while it runs, and the result codes of the requests. Prices and payments
 * come in pairs of equal shape, in which Amount changes its meaning from what is asked to what is
 * left. Flags such as IsAchieved and the counts are carried as sent; nothing here derives them
 * from the lists beside them, so code that changes one has to see to the other.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Schedules.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

ENUM(QuestKind, (Quest, 0), (Skit, 1), (Reward, 2), (Box, 3), (Tutorial, 4), (Search, 5));
ENUM(QuestGroupCategory, (Scenario, 0), (Hunter, 1), (Special, 2));

// What brings an objective of a quest or a mission forward.
ENUM(QuestEventTriggerKind, (KillCreature, 0), (Death, 1), (ObtainedItem, 2), (ReachPosition, 3),
     (EnterArea, 4), (ObtainedSpecialItem, 5), (CreateFood, 6), (KillCreatureTag, 7),
     (GameServerTriggerMax, 999), (JobLevel, 1000), (OverallPower, 1001), (QuestClear, 1002),
     (ReachScenarioProgress, 1003), (TotalLoginDays, 1004), (MissionClear, 1005), (QuestFirstClear, 1006),
     (QuestClearFromRelease, 1007), (QuestFirstClearFromRelease, 1008));

// The numbers are not one line of progress. Failure is 6 and Success 5, so a test like "at least
// Success" would let a failed quest through.
ENUM(QuestState, (Startup, 0), (Start, 1), (FirstSkit, 2), (Play, 3), (SuccessSkit, 4), (Success, 5),
     (Failure, 6), (ReAcceptWaiting, 7), (EndWaiting, 8), (End, 9));

struct QuestEventProgress {
    int64_t MasterQuestEventId = 0;
    int64_t Progress = 0;
    FIELDS(MasterQuestEventId, Progress);
};

ENUM(QuestContinueResourceKind, (None, 0), (Ticket, 1), (GuildCoin, 2));

// A price for continuing a failed quest.
struct QuestContinueResource {
    // Decides how MasterId is to be read. The type needs its namespace because the member has the
    // same name.
    Types::QuestContinueResourceKind QuestContinueResourceKind{};
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    FIELDS(QuestContinueResourceKind, MasterId, Amount);
};

// The quest that the character is on. Where its content is drawn, the last id names what came.
struct AcceptingQuest {
    int64_t Id = 0;
    int64_t MasterQuestId = 0;
    int64_t StartAt = 0;
    int64_t EndAt = 0;
    QuestState State{};
    int64_t ContinueCount = 0;
    // To be tested for presence before it is compared with ContinueCount. Taken as 0 when absent,
    // it would forbid the first continuation.
    std::optional<int64_t> ContinueCountLimit;
    // Each entry has its own kind, so several prices can stand side by side, for instance a ticket
    // and coins.
    std::vector<QuestContinueResource> ContinueResources;
    // Has progress only by master id; the goal to compare it with is not part of the record.
    std::vector<QuestEventProgress> QuestEventProgresses;
    std::optional<int64_t> LottedMasterQuestId;
    FIELDS(Id, MasterQuestId, StartAt, EndAt, State, ContinueCount, ContinueCountLimit, ContinueResources,
           QuestEventProgresses, LottedMasterQuestId);
};

// What continuing a quest was paid with. Amount is what is left of it afterwards, not the price.
struct QuestContinueResourceResult {
    Types::QuestContinueResourceKind QuestContinueResourceKind{};
    std::optional<int64_t> MasterId;
    // With 10 coins before and a price of 3, this is 7. It replaces the amount held and must not
    // be subtracted from it.
    int64_t Amount = 0;
    FIELDS(QuestContinueResourceKind, MasterId, Amount);
};

ENUM(QuestContinueResultCode, (Success, 0), (Failure, 1000), (OverContinueCountLimit, 1001),
     (LackContinueResource, 1002), (ContinueResourceMismatch, 1003));

// Has the same names and numbers as QuestContinueResourceKind but is a type of its own, so a kind
// added to one does not appear in the other.
ENUM(QuestAcceptanceResourceKind, (None, 0), (Ticket, 1), (GuildCoin, 2));

// A price for taking a quest.
struct QuestAcceptanceResource {
    Types::QuestAcceptanceResourceKind QuestAcceptanceResourceKind{};
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    FIELDS(QuestAcceptanceResourceKind, MasterId, Amount);
};

// What taking a quest was paid with. Amount is what is left of it afterwards, not the price.
struct QuestAcceptanceResourceResult {
    Types::QuestAcceptanceResourceKind QuestAcceptanceResourceKind{};
    std::optional<int64_t> MasterId;
    int64_t Amount = 0;
    FIELDS(QuestAcceptanceResourceKind, MasterId, Amount);
};

// Or is 0, so it is also what an operator with an unlisted number is read as.
ENUM(QuestAcceptanceConditionOperator, (Or, 0), (And, 1));
ENUM(QuestAcceptanceConditionReason, (Job, 0), (JobLevel, 1));

// One thing that taking a quest asks for.
struct QuestAcceptanceRequirement {
    int64_t MasterQuestAcceptanceConditionTargetId = 0;
    bool IsAchieved = false;
    FIELDS(MasterQuestAcceptanceConditionTargetId, IsAchieved);
};

struct QuestAcceptanceCondition {
    // The verdict on the whole condition, while each requirement below has a flag of its own. With
    // Or as the operator, it can be true although some of those are false.
    bool IsAchieved = false;
    std::optional<int64_t> MasterQuestAcceptanceConditionId;
    std::vector<QuestAcceptanceRequirement> QuestAcceptanceRequirements;
    FIELDS(IsAchieved, MasterQuestAcceptanceConditionId, QuestAcceptanceRequirements);
};

// Not interchangeable with the codes for taking a quest again: 1003 is AlreadyAcceptedQuest here
// and LackClosingCondition there, although the other numbers agree.
ENUM(QuestAcceptanceResultCode, (Success, 0), (Failure, 1000), (LackAcceptingCondition, 1001),
     (LackReleaseCondition, 1002), (AlreadyAcceptedQuest, 1003), (LackAcceptanceResource, 1004),
     (AcceptanceResourceMismatch, 1005), (LackGroupReleaseCondition, 1006), (NotPlayable, 1007),
     (NoLongerAccept, 1008), (ContentStop, 1009), (RandomQuestLotteryRequired, 1010));

// Repeats the numbers of QuestAcceptanceResultCode except for 1003, so each response has to be
// read with its own enum.
ENUM(QuestReacceptanceResultCode, (Success, 0), (Failure, 1000), (LackAcceptingCondition, 1001),
     (LackReleaseCondition, 1002), (LackClosingCondition, 1003), (LackAcceptanceResource, 1004),
     (AcceptanceResourceMismatch, 1005), (LackGroupReleaseCondition, 1006), (NotPlayable, 1007),
     (NoLongerAccept, 1008), (ContentStop, 1009), (RandomQuestLotteryRequired, 1010));

// The character's record of a quest.
struct Quest {
    int64_t MasterQuestId = 0;
    int64_t ClearCount = 0;
    bool EntryWanted = false;
    // Empty unless prices are sent. These are prices and not payments, so Amount is what taking
    // the quest costs.
    std::vector<QuestAcceptanceResource> AcceptanceResources;
    std::optional<int64_t> LottedMasterQuestId;
    FIELDS(MasterQuestId, ClearCount, EntryWanted, AcceptanceResources, LottedMasterQuestId);
};

struct QuestGroup {
    int64_t MasterQuestGroupId = 0;
    std::vector<Quest> Quests;
    // Has the same type as Quests, so only the list that a quest is in tells whether it is
    // released. Merging the two would lose that.
    std::vector<Quest> UnreleasedQuests;
    FIELDS(MasterQuestGroupId, Quests, UnreleasedQuests);
};

// A group of quests as the quest board shows it.
struct QuestGroupSummary {
    int64_t MasterQuestGroupId = 0;
    int64_t QuestClearCount = 0;
    bool IsReleased = false;
    std::optional<Types::EventSchedule> EventSchedule;
    // Not optional, unlike the schedule above: without data it holds its default values, and there
    // is no absence to test for.
    Types::ContentStop ContentStop;
    FIELDS(MasterQuestGroupId, QuestClearCount, IsReleased, EventSchedule, ContentStop);
};

ENUM(QuestReleaseConditionReason, (QuestOr, 0), (QuestAnd, 1));

struct QuestReleaseRequirementTarget {
    int64_t TargetId = 0;
    bool IsAchieved = false;
    FIELDS(TargetId, IsAchieved);
};

// One condition that opens a quest.
struct QuestReleaseRequirement {
    int64_t MasterQuestReleaseConditionId = 0;
    std::vector<QuestReleaseRequirementTarget> Targets;
    // Sent beside the targets' own flags. MasterQuestReleaseConditionId leads to the condition,
    // and this record does not say how its targets are combined.
    bool IsAchieved = false;
    FIELDS(MasterQuestReleaseConditionId, Targets, IsAchieved);
};

struct QuestReleaseCondition {
    bool IsAchieved = false;
    std::vector<QuestReleaseRequirement> QuestReleaseRequirements;
    FIELDS(IsAchieved, QuestReleaseRequirements);
};

// These failures count up from 1 and not from 1000, so a general test for codes of 1000 and above
// would miss them.
ENUM(QuestRetireResultCode, (Success, 0), (NotFindQuest, 1), (NotAcceptQuest, 2), (NotAcceptRetire, 3));

// Shares 1 and 2 with QuestRetireResultCode, but 3 is NotMatchState here and NotAcceptRetire
// there.
ENUM(QuestAdvanceStateResultCode, (Success, 0), (NotFindQuest, 1), (NotAcceptQuest, 2), (NotMatchState, 3),
     (NotAdvanceFromRequest, 4), (FailUpdateRequest, 5));

ENUM(RandomQuestLotteryResultCode, (Success, 0), (Failure, 1000));
ENUM(QuestGroupUpdateReason, (DebugCommand, 0));
// Has no value for "not failed": 0 is Retire, so a reason may only be looked at once the quest is
// known to have failed.
ENUM(ReasonToFailQuest, (Retire, 0), (Timeout, 1), (FailureCondition, 2));

// When somebody says a line during a quest.
ENUM(MentionTriggerKind, (None, 0), (QuestStart, 1), (QuestSuccess, 2), (Dead, 3), (Revive, 4),
     (AttackCreature, 5), (KillCreature, 6), (DestinationArrival, 7), (ObtainedGuildCoin, 8),
     (ObtainedWeapon, 9), (ObtainedArmor, 10), (ObtainedAccessory, 11), (ObtainedFood, 12),
     (ObtainedFoodMaterial, 13), (ObtainedFoodRecipe, 14), (Request, 15), (CreaturePopup, 16));

// What takes the player to the next line.
ENUM(MentionStepKind, (TapOrWait, 0), (Tap, 1), (Wait, 2));
// An unlisted number is read as Normal, so a new kind of balloon still shows as an ordinary one.
ENUM(MentionBalloonKind, (Normal, 0), (Shout, 1), (Thinking, 2));

}
