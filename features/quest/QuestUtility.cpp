/*
 * Gives the quest screens their shared lookups, server requests and fixed dialogs. Lookups read
 * the master data directly; requests register a receiver that lives as long as the call, and turn
 * the answer into an optional, a bool or a code. A departure typically runs from the release and
 * acceptance conditions, through the question about the price, to the request that takes the quest
 * and, where that is refused, to the dialog that says why. Nothing is kept between calls, so the
 * quest's state is asked anew each time.
 */
#include "features/quest/QuestUtility.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/ScheduleUtility.h"
#include "network/GameTime.h"
#include "network/ServerTime.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "world/mediators/Asking.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/quests/QuestReceptionMediator.h"

namespace Tovanel::UI::QuestUtility {

namespace {

using Events::CommonButton, Events::DialogEvent;
using Types::QuestKind;
using World::AnswerSeconds, World::Receiver;
using ResourceKind = Types::QuestAcceptanceResourceKind;

constexpr int32_t AcceptanceSuccessDialogId = 110020000, AcceptanceFailureDialogId = 110020001,
                  NextLotTimeDialogId = 110040001, ResetWarningDialogId = 110040002,
                  TimeLimitWarningDialogId = 110040003, LeaveDialogId = 110000001;
constexpr int32_t YesButtonId = 110010000, NoButtonId = 110000001, UnderstoodButtonId = 120000000,
                  StayButtonId = 110000002, LeaveButtonId = 110010001;
constexpr int32_t RequestFailedNotificationId = 110090000, DepartureFailedNotificationId = 110090001,
                  LeavingFailedNotificationId = 110090002, StillOnQuestNotificationId = 110000004,
                  ResultUntoldNotificationId = 110000005;
constexpr int32_t DepartureTextId = 20010001, QuestKindTextId = 20020001, AmountTextId = 80000010;

// The texts for quests, stories and rewards follow one another.
std::string TextForKind(int32_t firstId, QuestKind kind) {
    // The offset picks one of three neighbouring rows: with 20020001 as the first id, a Skit reads
    // 20020002, a Reward or Box 20020003, and everything else 20020001. A kind that is not handled
    // here is logged but still gets the first text, so the screen has words to show.
    if (kind == QuestKind::Skit) return Text(firstId + 1);
    if (IsReward(kind)) return Text(firstId + 2);
    if (kind != QuestKind::Quest && kind != QuestKind::Tutorial && kind != QuestKind::Search)
        Log::Error(Format("実装の無いQuestKindです : {0} 出発の文言を出しておきます", int32_t(kind)));
    return Text(firstId);
}

// The one button is also the default, and the answer is dropped: callers learn that the dialog has
// ended, not how.
Routine<> Tell(int32_t dialogId, int32_t buttonId) {
    co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = dialogId,
                                     .MasterButtonIds = {buttonId},
                                     .DefaultButton = buttonId,
                                     .AutoCloseWhenQuestEnd = true});
}

// Empty when there is no current quest. Callers compare the optional itself, and an empty one
// counts as less than every state, so a test for "before some state" also has to check that there
// is one.
std::optional<Types::QuestState> CurrentState() {
    Receiver<World::QuestBoardMediator> board;
    board.Register();
    const auto current = board->RequestTryGetCurrentQuestState();
    return current ? std::optional(current->QuestState) : std::nullopt;
}

}

std::string GetQuestKindText(QuestKind kind) { return TextForKind(QuestKindTextId, kind); }
std::string GetAcceptText(QuestKind kind) { return TextForKind(DepartureTextId, kind); }
std::string GetOwnedText(OwnedAmount owned) {
    return owned.IfKnown() ? Text(AmountTextId, owned) : Format("{0}", owned);
}

const QuestRow* FindQuest(int32_t masterQuestId) {
    const QuestRow* const quest = Data::Master().QuestTable->Find(masterQuestId);
    if (!quest) Data::MasterIdUtility::LogMissing("クエストデータ", masterQuestId, "Quest");
    return quest;
}

const QuestGroupRow* ChapterAfter(const QuestGroupRow& chapter) {
    const auto& tables = Data::Master();
    // A chapter follows this one when at least one of its precondition quests belongs to it. The
    // category has to match as well, and the first such row in the table's order is returned.
    const auto opensWith = [&](int32_t questId) {
        return tables.QuestTable->FindOrDefault(questId).QuestGroupId == chapter.ID;
    };
    for (const QuestGroupRow& row : tables.ExcelQuestGroupTable->items) {
        if (row.Category == chapter.Category && std::ranges::any_of(row.PreconditionQuestIds, opensWith))
            return &row;
    }
    return nullptr;
}

const Data::QuestReleaseConditionTable::QuestReleaseCondition* FindReleaseCondition(
    const Types::QuestReleaseRequirement& requirement) {
    // The requirement holds the id in 64 bits while the table is searched with 32. The log prints
    // the wide value, as it was received.
    const int64_t id = requirement.MasterQuestReleaseConditionId;
    const auto* const row = Data::Master().QuestReleaseConditionTable->Find(int32_t(id));
    if (!row) {
        Log::Error(Format(
            "クエスト解放条件データ<{0}>が見つかりません。QuestReleaseCondition.xlsxを確認してください。",
            id));
    }
    return row;
}

// A random quest that has a schedule now is answered from master data alone, whatever the number
// of clears. Others need the count from the world. An empty optional means that the count is
// unknown; an empty list means that there is nothing to gain.
std::optional<std::vector<Data::QuestRewardTable::Reward>> ClearRewards(int32_t masterQuestId) {
    if (const auto* schedule = Data::Master().RandomQuestTable->TryFindRandomQuestNow(masterQuestId)) {
        std::vector<Data::QuestRewardTable::Reward> rewards;
        for (const auto& row : Data::Master().RandomQuestRewardTable->TryFindReward(schedule->RewardGroupId))
            rewards.push_back({row.RewardAmount, row.RewardCategory, row.RewardId});
        return rewards;
    }
    Receiver<World::QuestInformationMediator> information;
    information.Register();
    const std::optional<int32_t> clears = information->GetClearCount(masterQuestId);
    if (!clears) return std::nullopt;
    // In their order. The last one also counts for all later clears.
    std::vector<Data::QuestRewardTable::Reward> rewards;
    // Runs through the whole list, each match replacing the one before, so the rows have to ascend
    // by clear count. With rows for clears 1 and 3, a player with 1 clear looks for the 2nd and
    // keeps the first row; with 2 clears he reaches the second row, and with 5 he still gets it.
    for (const auto& clear : Data::Master().QuestRewardTable->FindOrDefault(masterQuestId).ClearRewards) {
        if (clear.ClearCount <= *clears + 1) rewards = clear.Rewards;
    }
    return rewards;
}

bool ContaintsEventTriggerKind(const QuestRow& quest, Types::QuestEventTriggerKind kind) {
    return std::ranges::any_of(quest.SuccessQuestEventIds, [&](int32_t id) {
        // An event id without a row is passed over and does not count as a match.
        const auto* const event = Data::Master().ExcelQuestEventTable->Find(id);
        return event && event->TriggerKind == kind;
    });
}

bool IsFight(int32_t masterQuestId) {
    using enum Types::QuestEventTriggerKind;
    // Judged by what makes the quest a success: killing a creature, named directly or by its tag.
    // Other events of the quest are not looked at.
    const QuestRow& quest = Data::Master().QuestTable->FindOrDefault(masterQuestId);
    return ContaintsEventTriggerKind(quest, KillCreature) ||
           ContaintsEventTriggerKind(quest, KillCreatureTag);
}

Routine<> CountDown(int64_t endAt, Delegate<void(int64_t seconds)> show) {
    // -1 can't equal a clamped reading, so the first one is shown even if it is 0. The time is in
    // milliseconds and rounds down: 2500 left shows 2, and 999 shows 0 and ends the loop, up to a
    // second before the moment itself. A moment already past gives 0 at once. While the server's
    // time is unknown, nothing is shown and the next frame tries again.
    for (int64_t shown = -1; shown != 0;) {
        if (const std::optional<int64_t> now = App::TryServerNow()) {
            const int64_t seconds = std::max<int64_t>(endAt - *now, 0) / 1000;
            if (std::exchange(shown, seconds) != seconds) show(seconds);
        }
        co_await NextFrame();
    }
}

int64_t TicksInJapan() {
    return Data::ScheduleUtility::DateTimeToTickTime(App::GameTime::Get(true)->DateTimeJst());
}

bool IsSpanningDay(const CalendarTime& now, int32_t timeLimitSeconds) {
    // Reaching midnight exactly counts as tomorrow. At 23:50:00, which is 85800 seconds into the
    // day, a limit of 600 gives 86400 and is true, while 599 is false. The sum is made in 64 bits,
    // so a very long limit can't overflow it.
    return int64_t(now.Hour) * 3600 + now.Minute * 60 + now.Second + timeLimitSeconds >= 24 * 3600;
}

bool IsSpanningDay(int32_t timeLimitSeconds) {
    return IsSpanningDay(App::GameTime::Get(true)->DateTimeJst(), timeLimitSeconds);
}

// Has to name the same kinds as GetAcceptanceResource: this one decides whether the player is
// asked, that one what is sent as payment. A kind added to just one would be charged without a
// question, or asked about without being charged.
std::optional<ItemValue> AcceptanceItem(const QuestRow& quest) {
    if (quest.QuestAcceptanceResourcesKind == ResourceKind::Ticket)
        return ItemValue{Types::ItemCategory::Ticket, quest.QuestAcceptanceResourcesId};
    if (quest.QuestAcceptanceResourcesKind == ResourceKind::GuildCoin)
        return ItemValue{Types::ItemCategory::GuildCoin};
    return std::nullopt;
}

// What RequestAccept sends along. A ticket needs its id to tell which one is meant; guild coins go
// without an id.
std::optional<Types::QuestAcceptanceResource> GetAcceptanceResource(int32_t masterQuestId) {
    const QuestRow& quest = Data::Master().QuestTable->FindOrDefault(masterQuestId);
    const ResourceKind kind = quest.QuestAcceptanceResourcesKind;
    if (kind == ResourceKind::Ticket)
        return Types::QuestAcceptanceResource{kind, quest.QuestAcceptanceResourcesId,
                                              quest.QuestAcceptanceCost};
    if (kind == ResourceKind::GuildCoin)
        return Types::QuestAcceptanceResource{kind, std::nullopt, quest.QuestAcceptanceCost};
    return std::nullopt;
}

Routine<bool> CheckConsumeCondition(int32_t masterQuestId, bool isCleared) {
    const QuestRow* const row = FindQuest(masterQuestId);
    if (!row) co_return false;
    // Copied before the waits below, so that nothing after them depends on the table's row.
    const QuestRow quest = *row;
    // The tutorial's world has no bags.
    const bool isFree = (isCleared && IsReward(quest.QuestKind)) || !AcceptanceItem(quest) ||
                        !App::AccountAgent::Get().IsTutorialCompleted();
    // Past this point the quest has an item to pay with, which the dereference below and
    // ShowAcceptanceDialog rely on. Having cleared the quest before makes it free just for the
    // reward kinds.
    if (isFree) co_return true;

    Waiting waiting;
    const OwnedAmount owned = co_await AskOwnedAmount(*AcceptanceItem(quest));
    // Hidden by hand, because the object itself lives until the routine ends and would otherwise
    // stay up during the dialog.
    waiting.Hide();
    co_return co_await ShowAcceptanceDialog(quest, owned);
}

// The quest must have an acceptance item, or value() throws. The row comes by value because the
// routine outlives the call that starts it.
Routine<bool> ShowAcceptanceDialog(QuestRow quest, OwnedAmount ownedAmount) {
    const ItemValue payment = AcceptanceItem(quest).value();
    const std::string name = UiItem::ToName(payment.Category, payment.Id);
    const std::string owned = GetOwnedText(ownedAmount);
    DialogEvent dialog{.AutoCloseWhenQuestEnd = true};
    // With too little, the dialog just informs and has no Yes button. Otherwise it lists the kind,
    // the item, the price and what the player owns, in the order that the text's placeholders
    // expect.
    if (ownedAmount.IsShortOf(quest.QuestAcceptanceCost)) {
        dialog.MasterDialogNotificationId = AcceptanceFailureDialogId;
        dialog.CommentFormatParameter = {name, owned};
        dialog.MasterButtonIds = {CommonButton::Ok};
    } else {
        dialog.MasterDialogNotificationId = AcceptanceSuccessDialogId;
        dialog.CommentFormatParameter = {GetQuestKindText(quest.QuestKind), name,
                                         Text(AmountTextId, quest.QuestAcceptanceCost), owned,
                                         GetAcceptText(quest.QuestKind)};
        dialog.MasterButtonIds = {NoButtonId, YesButtonId};
    }
    // The first button is the default, so the order of the ids matters: it is Ok when the player
    // is short and No when he can pay. Putting Yes first would make paying the default.
    dialog.DefaultButton = dialog.MasterButtonIds.front();
    co_return co_await DialogEvent::ShowAsync(std::move(dialog)) == YesButtonId;
}

Routine<Conditions> RequestQuestAcceptConditionOrResultCondition(int32_t masterQuestId) {
    Receiver<World::QuestInformationMediator> information;
    information.Register();
    // The release condition comes first, and the acceptance condition is asked for only once that
    // is achieved. Each question has its own time limit, so the whole can take twice
    // AnswerSeconds. Silence at either step gives an empty result, even if the first was answered.
    const auto release =
        co_await Ask(information->RequestQuestReleaseCondition, masterQuestId).Within(AnswerSeconds);
    if (!release) co_return Conditions{};
    if (!release->IsAchieved) co_return Conditions{.Release = *release};
    const auto acceptance =
        co_await Ask(information->RequestQuestAcceptCondition, masterQuestId).Within(AnswerSeconds);
    co_return acceptance ? Conditions{.Acceptance = *acceptance} : Conditions{};
}

bool IsResultUntold() {
    const auto state = CurrentState();
    // Strictly between the two states. Without a quest the first comparison is already false, as
    // an empty optional is less than Play; the second alone would be true.
    return state > Types::QuestState::Play && state < Types::QuestState::ReAcceptWaiting;
}

bool IsStillOnQuest() {
    const auto state = CurrentState();
    // The check for a state is needed here, since an empty one would pass the comparison. A true
    // result also posts a notification, so this belongs where the player tries something, not in a
    // poll.
    const bool isOn = state && *state < Types::QuestState::ReAcceptWaiting;
    if (isOn)
        Events::SimpleNotificationEvent::Post(IsResultUntold() ? ResultUntoldNotificationId
                                                               : StillOnQuestNotificationId);
    return isOn;
}

Routine<Types::QuestAcceptanceResultCode> RequestAccept(int32_t masterQuestId, int32_t conditionQuestId) {
    Receiver<World::QuestInprogressMediator> inprogress;
    Receiver<World::QuestReceptionMediator> reception;
    World::Register(inprogress, reception);
    // Being on a quest already decides which request is used; both take the same arguments.
    const auto& request = inprogress->TryGetAcceptedQuestMasterId() ? reception->RequestReacceptQuest
                                                                    : reception->RequestAcceptQuest;
    // Not given up on: a late yes would start a quest behind the screen that has said no.
    const auto accepted = co_await Ask(request, masterQuestId, GetAcceptanceResource(conditionQuestId));
    using Code = Types::QuestAcceptanceResultCode;
    // A failure that carries 0 as its error becomes -1.
    co_return accepted ? Code::Success : Code(accepted.Error() ? accepted.Error() : -1);
}

Routine<bool> AdvanceQuestState() {
    Receiver<World::QuestInprogressMediator> inprogress;
    // The request gets three callbacks, and the third ends the question as a success just like the
    // first.
    Question<int64_t> advanced;
    // Without a quest there is nothing that would have to end.
    const bool isAsked =
        inprogress.Register() && inprogress->RequestAdvanceQuestState(
                                     advanced.Success(), advanced.Failure<int64_t>(), advanced.Success());
    if (!isAsked) co_return false;
    // Stays up until the answer arrives. There is no time limit on it.
    const Waiting waiting;
    co_return bool(co_await std::move(advanced));
}

Routine<bool> AdvanceToTown() {
    Receiver<World::QuestInprogressMediator> inprogress;
    inprogress.Register();
    // Read before the quest advances, because that may move the player. An unknown area is looked
    // up as 0.
    const bool isInTown =
        Data::Master().CommonParametersTable->IsTownAreaId(inprogress->TryGetCurrentAreaId().value_or(0));
    // Most chapters end with a chest, which holds nobody in a quest.
    if (!inprogress->TryGetAcceptedQuestMasterId()) co_return true;
    Reply<> loaded;
    // Listening has to begin before the quest advances; otherwise the area could finish loading
    // before anyone hears of it, and the wait below would run to its limit.
    inprogress.Hear(&World::QuestInprogressMediator::NotifyQuestLoadAreaComplete, loaded.Callback());
    if (!co_await AdvanceQuestState()) co_return false;
    // Running out of time is not a failure: the servers have agreed by then, so the result is true
    // either way.
    if (!isInTown) co_await std::move(loaded).Within(AnswerSeconds);
    co_return true;
}

Routine<> NotPlayableQuestDialogOpen(int32_t dialogId) { return Tell(dialogId, CommonButton::Ok); }
Routine<> ContentStopQuestDialogOpen(int32_t dialogId) { return Tell(dialogId, CommonButton::Ok); }
Routine<> RandomQuestTimeLimitWarningDialog() { return Tell(TimeLimitWarningDialogId, UnderstoodButtonId); }
Routine<> RandomQuestNextLotTimeDialog() { return Tell(NextLotTimeDialogId, UnderstoodButtonId); }

Routine<> TellRefusal(Types::QuestAcceptanceResultCode code, int32_t notPlayableDialogId,
                      int32_t contentStopDialogId) {
    // Hands back the chosen dialog's routine for the caller to await. Other codes post a short
    // notification at once and leave nothing to wait for.
    switch (code) {
        using enum Types::QuestAcceptanceResultCode;
        case NotPlayable:
            return NotPlayableQuestDialogOpen(notPlayableDialogId);
        case ContentStop:
            return ContentStopQuestDialogOpen(contentStopDialogId);
        case RandomQuestLotteryRequired:
            return RandomQuestNextLotTimeDialog();
        default:
            NotifyDepartureFailed();
            return {};
    }
}

Routine<bool> RandomQuestResetWarningDialog() {
    co_return co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = ResetWarningDialogId,
                                               .MasterButtonIds = {NoButtonId, YesButtonId},
                                               .DefaultButton = NoButtonId,
                                               .AutoCloseWhenQuestEnd = true}) == YesButtonId;
}

Routine<bool> LeaveQuestWarningDialog() {
    co_return co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = LeaveDialogId,
                                               .MasterButtonIds = {StayButtonId, LeaveButtonId},
                                               .DefaultButton = StayButtonId,
                                               .AutoCloseWhenQuestEnd = true}) == LeaveButtonId;
}

bool IsDrawnAnewSince(int32_t masterQuestId, const CalendarTime& start) {
    // On the day it was begun the answer is false without a look at the lottery table.
    return start.Day != App::GameTime::Get(true)->DateTimeJst().Day &&
           Data::Master().RandomQuestTable->IsExistsTomorrowLottery(masterQuestId, start);
}

Routine<> WarnOfComingLottery(int32_t masterQuestId, int32_t lottedQuestId, const CalendarTime& mapInTime) {
    // The time limit is that of the drawn quest, while the lottery is looked up for the random
    // quest that it stands for. An id of 0 or less means none was drawn. At 23:30:00 a limit of
    // 1800 seconds just reaches midnight and warns, if a lottery is due; 1799 does not.
    const bool isDue =
        lottedQuestId > 0 &&
        IsSpanningDay(Data::Master().QuestTable->FindOrDefault(lottedQuestId).TimeLimitSecond) &&
        Data::Master().RandomQuestTable->IsExistsTomorrowLottery(masterQuestId, mapInTime);
    return isDue ? RandomQuestTimeLimitWarningDialog() : Routine<>();
}

void NotifyRequestFailed() { Events::SimpleNotificationEvent::Post(RequestFailedNotificationId); }
void NotifyDepartureFailed() { Events::SimpleNotificationEvent::Post(DepartureFailedNotificationId); }
void NotifyLeavingFailed() { Events::SimpleNotificationEvent::Post(LeavingFailedNotificationId); }

}
