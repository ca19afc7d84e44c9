#pragma once

#include "data/masterdata/Quests.h"
#include "platform/core/Routine.h"
#include "ui/cards/OwnedAmount.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

using QuestRow = Data::QuestTable::Quest;
using QuestGroupRow = Data::ExcelQuestGroupTable::QuestGroup;

// What the screens about quests have in common: texts, costs, conditions and their fixed dialogs.
namespace QuestUtility {

inline constexpr float FadeSeconds = 0.25f;
// From the servers' yes to the fade.
inline constexpr double DeparturePoseSeconds = 1.5;
inline constexpr int32_t NotPlayableDialogId = 110030000, ContentStopDialogId = 110030002;

// From the table of quest texts; empty where there is none.
template <class... Arguments>
std::string Text(int32_t id, const Arguments&... arguments) {
    return UiText::Format(UiTextType::UiQuestText, id, arguments...);
}
std::string GetQuestKindText(Types::QuestKind kind);
std::string GetAcceptText(Types::QuestKind kind);
// With its counter, but for a dash: before one it would read as 一.
std::string GetOwnedText(OwnedAmount owned);

// Null, and a line in the log, for what has no row.
const QuestRow* FindQuest(int32_t masterQuestId);
// The chapter of the same tale that opens with this one's last quest; null where the tale ends for now.
const QuestGroupRow* ChapterAfter(const QuestGroupRow& chapter);
const Data::QuestReleaseConditionTable::QuestReleaseCondition* FindReleaseCondition(
    const Types::QuestReleaseRequirement& requirement);
// A random quest stands for the one that was drawn for it.
inline int32_t ShownQuestId(int32_t masterQuestId, int32_t lottedQuestId) {
    return lottedQuestId > 0 ? lottedQuestId : masterQuestId;
}
inline bool IsReward(Types::QuestKind kind) {
    return kind == Types::QuestKind::Reward || kind == Types::QuestKind::Box;
}
// For the player's next clear; of a random quest, what its schedule gives today. None while it is not known
// how often he has cleared it.
std::optional<std::vector<Data::QuestRewardTable::Reward>> ClearRewards(int32_t masterQuestId);
bool ContaintsEventTriggerKind(const QuestRow& quest, Types::QuestEventTriggerKind kind);
bool IsFight(int32_t masterQuestId);

// Tells how many seconds there are until this moment, and again whenever that changes, down to 0.
Routine<> CountDown(int64_t endAt, Delegate<void(int64_t seconds)> show);
// The time in Japan, at whose midnight quests are drawn, as the saved data keeps it.
int64_t TicksInJapan();
// Whether a quest that begins now can last into tomorrow, in Japan.
bool IsSpanningDay(int32_t timeLimitSeconds);
bool IsSpanningDay(const CalendarTime& now, int32_t timeLimitSeconds);

// None for a quest that is free.
std::optional<ItemValue> AcceptanceItem(const QuestRow& quest);
std::optional<Types::QuestAcceptanceResource> GetAcceptanceResource(int32_t masterQuestId);
// Whether the quest is free, or the player can pay for it and has agreed to.
Routine<bool> CheckConsumeCondition(int32_t masterQuestId, bool isCleared);
Routine<bool> ShowAcceptanceDialog(QuestRow quest, OwnedAmount ownedAmount);

// One of the two, or neither where the servers did not answer.
struct Conditions {
    // What still keeps the quest closed.
    std::optional<Types::QuestReleaseCondition> Release;
    // What an open quest asks of the player, met or not.
    std::optional<Types::QuestAcceptanceCondition> Acceptance;
};
Routine<Conditions> RequestQuestAcceptConditionOrResultCondition(int32_t masterQuestId);

// Whether it has been won or lost behind a menu or a window, and the player is yet to see that.
bool IsResultUntold();
// Whether the player has yet to end the one that he is on, or to see its end, and so can't take another. It
// tells him.
bool IsStillOnQuest();

// Takes the quest, in place of the one that the player is on if there is one, and pays what the second
// quest costs. Gives the servers' code, or -1.
Routine<Types::QuestAcceptanceResultCode> RequestAccept(int32_t masterQuestId, int32_t conditionQuestId);

// Ends the quest that waits for the player's next choice. Where that takes the player out of its area, this
// lasts until the town has loaded. False where the servers did not agree.
Routine<bool> AdvanceToTown();
// Asks the servers for its next state, and waits for no town.
Routine<bool> AdvanceQuestState();

// Each ends when the player has answered.
Routine<> NotPlayableQuestDialogOpen(int32_t dialogId = NotPlayableDialogId);
Routine<> ContentStopQuestDialogOpen(int32_t dialogId = ContentStopDialogId);
Routine<> RandomQuestTimeLimitWarningDialog();
Routine<> RandomQuestNextLotTimeDialog();
// Why the servers have refused a quest.
Routine<> TellRefusal(Types::QuestAcceptanceResultCode code,
                      int32_t notPlayableDialogId = NotPlayableDialogId,
                      int32_t contentStopDialogId = ContentStopDialogId);
// It is over for all, and so is its map.
inline bool IsClosed(Types::QuestAcceptanceResultCode code) {
    using enum Types::QuestAcceptanceResultCode;
    return code == NotPlayable || code == ContentStop;
}
// True for yes.
Routine<bool> RandomQuestResetWarningDialog();
Routine<bool> LeaveQuestWarningDialog();
// Whether another has been drawn since one was begun.
bool IsDrawnAnewSince(int32_t masterQuestId, const CalendarTime& start);
// The time limit's warning, where a drawn quest would run into the next lottery; else nothing to wait for.
Routine<> WarnOfComingLottery(int32_t masterQuestId, int32_t lottedQuestId, const CalendarTime& mapInTime);

// Short notifications: the servers did not tell what was asked; they did not let the player go; nor
// leave the quest.
void NotifyRequestFailed();
void NotifyDepartureFailed();
void NotifyLeavingFailed();

}

}
