/*
 * Takes the player to another character, leaving or accepting quests on the way as needed. An
 * Attempt first checks whether the target's quest may be joined, picks the teleport pattern from
 * both sides' quests, has the player confirm if he must retire, and only then asks the servers.
 * Whatever they answer goes through Explain, which turns refusals into dialogs or condition
 * windows. Along the way expectTeleport tells the caller whether a teleport is to be waited for.
 * Whereabouts::Text separately puts the target's place into words.
 */
#include "features/profile/characters/FriendWarp.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/QuestMaps.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestLookups.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/quests/QuestReceptionMediator.h"

namespace Tovanel::UI {

namespace {

using namespace World;
using Events::CommonButton, Events::DialogEvent;
using Pattern = Types::TeleportByFriendWarpPattern;
using Code = Types::TeleportByFriendWarpResultCode;

enum WarpTextId : int32_t { OnNoQuest = 10000020, SecretPlace = 10051021, LoggedOut = 10051022 };
enum DialogId : int32_t { CannotWarpThere = 130020010, ConfirmRetire = 130020030 };
constexpr int32_t WarpButtonId = 130010020;

// A code without a row here brings no dialog from this table: Success needs none, while
// InvalidQuestCondition and NotReleaseQuest open windows of their own in Explain.
constexpr std::pair<Code, int32_t> s_noticeOfRefusal[] = {
    {Code::Failure, 130020040},
    {Code::TargetLogout, 130020040},
    {Code::DifferentQuest, 130020040},
    {Code::NotInTown, 130020040},
    {Code::NotEnoughQuestCost, 130020060},
    {Code::NotReleaseWarpArea, 130020070},
    {Code::QuestAcceptFailure, 130020080},
    {Code::WarpProhibitionQuest, 130020090},
    {Code::UnallowedQuestKind, 130020100},
    {Code::ChannelFully, 130020110},
    {Code::IsBattling, 130020120},
    {Code::IsCollecting, 130020130},
    {Code::QuestNotPlayable, 130020140},
    {Code::QuestContentStop, 130020150},
    {Code::LottedDifferentQuest, 130020160},
};

// Null both for no id and for an id without a master row.
const QuestRow* RowOf(std::optional<int32_t> id) {
    return id ? Data::Master().QuestTable->Find(*id) : nullptr;
}

// The first button is also the default, so ConfirmRetire defaults to Cancel. The list must not be
// empty.
Routine<int32_t> ShowDialog(int32_t id, std::vector<int32_t> buttons) {
    return DialogEvent::ShowAsync({.DisplayPriority = Events::DisplayPriority::Contents,
                                   .MasterDialogNotificationId = id,
                                   .MasterButtonIds = buttons,
                                   .DefaultButton = buttons.front(),
                                   .AutoCloseWhenQuestEnd = id == ConfirmRetire});
}

// One attempt, from the tap to the servers' answer.
class Attempt {
  public:
    Attempt(Whereabouts target, Door conditionWindow)
        : _target(target), _conditionWindow(std::move(conditionWindow)) {
        Register(_inProgress, _reception, _information, _paying);
    }

    Routine<bool> Run(Delegate<void(bool)> expectTeleport) {
        // Read once, so that the checks and the pattern rest on the same quest even if it changes
        // while a dialog is open.
        const std::optional<int32_t> ownQuestId = _inProgress->TryGetAcceptedQuestMasterId();
        if (!co_await MayJoinQuest(ownQuestId)) co_return false;
        const Pattern pattern = FriendWarp::PatternOf(_target.QuestId, ownQuestId);
        // These two patterns cost the player his current quest, so only the warp button goes on;
        // any other result ends the attempt without a message.
        const bool retires = pattern == Pattern::QuestRetire || pattern == Pattern::QuestRetireAndChaseWarp;
        if (retires &&
            co_await ShowDialog(ConfirmRetire, {CommonButton::Cancel, WarpButtonId}) != WarpButtonId)
            co_return false;
        // He would never learn how his own has ended.
        if (QuestUtility::IsResultUntold()) {
            co_await Explain(Code::Failure);
            co_return false;
        }

        Waiting waiting;
        // Told before asking, because the teleport may complete before the answer is dealt with.
        // Set afterwards, the caller could wait for one that has already come.
        expectTeleport(true);
        // _questToJoin is filled by MayJoinQuest. Without a quest to join, no price is sent.
        const auto price = _questToJoin ? QuestUtility::GetAcceptanceResource(*_questToJoin) : std::nullopt;
        auto answer = co_await Ask(_paying->RequestFriendTeleport, _target.CharacterId, pattern,
                                   std::optional<int64_t>(_target.QuestId), price);
        // No answer at all is explained like a plain Failure.
        const Code code = answer ? answer.Value() : Code::Failure;
        // Only a Success that carries the second value keeps the teleport expected. Without that
        // value the caller is told not to wait, though the result is still true.
        if (code == Code::Success && answer.Value<1>()) {
            _reception->NotifyFriendWarpAcceptQuest(*answer.Value<1>());
        } else {
            expectTeleport(false);
        }
        // Hidden before Explain, whose dialogs wait for the player.
        waiting.Hide();
        co_await Explain(code);
        co_return code == Code::Success;
    }

  private:
    // True also where there is none to join.
    Routine<bool> MayJoinQuest(std::optional<int32_t> ownQuestId) {
        const QuestRow *const accepted = RowOf(_target.QuestId), *const lotted = RowOf(_target.LottedQuestId);
        // The flag on either row forbids the warp, be it the accepted quest or the one drawn from
        // it.
        if ((accepted && accepted->CannotFriendWarpFlag) || (lotted && lotted->CannotFriendWarpFlag)) {
            co_await ShowDialog(CannotWarpThere, {CommonButton::Ok});
            co_return false;
        }
        // The drawn quest takes precedence, as it is the one to be played. If its id has no row,
        // quest is null and nothing counts as to be joined, so no price is sent either.
        const QuestRow* const quest = _target.LottedQuestId ? lotted : accepted;
        if (!accepted || !quest) co_return true;
        _questToJoin = quest->ID;
        if (lotted) {
            const Busy busy;
            auto drawn = Ask(_information->RequestRandomQuestLot, accepted->QuestGroupId);
            // The draw is waited for within a limit, but its result is not read here.
            co_await EndsInTime(drawn);
        }
        // Being in the same quest already, or a quest that takes no item to accept, needs no
        // further check.
        const bool isOnIt = _target.QuestId == ownQuestId && _inProgress->IsAcceptedQuestInPlay() == true;
        if (isOnIt || !QuestUtility::AcceptanceItem(*quest)) co_return true;

        // Nobody should be asked to pay for a quest that is still closed.
        if (!co_await NoticeQuestReleaseConditionDialogRoutine(true)) co_return false;
        Busy busy;
        const auto records = co_await Loaded(Ask(_information->RequestQuestRecords, accepted->QuestGroupId));
        busy.Hide();
        if (!records) co_return false;
        // The records cover the whole group, so one cleared quest of it does not count for
        // another: the id has to match as well.
        const bool isCleared = std::ranges::any_of(*records, [quest](const QuestRecord& record) {
            return record.MasterQuestId == quest->ID && record.ClearCount > 0;
        });
        co_return co_await QuestUtility::CheckConsumeCondition(quest->ID, isCleared);
    }

    Routine<> Explain(Code code) {
        if (code == Code::InvalidQuestCondition) co_await NoticeQuestAcceptConditionDialogRoutine();
        if (code == Code::NotReleaseQuest) co_await NoticeQuestReleaseConditionDialogRoutine(false);
        // Each code stands in the table once, so at most one dialog comes of it.
        for (const auto& [refusal, dialogId] : s_noticeOfRefusal)
            if (refusal == code) co_await ShowDialog(dialogId, {CommonButton::Ok});
    }

    // Whether the quest is known to be open.
    Routine<bool> NoticeQuestReleaseConditionDialogRoutine(bool doNotOpenIfAchieved) {
        Busy busy;
        // Without a quest the id sent is -1. No answer counts as not open, so the attempt stops
        // there.
        const auto condition =
            co_await Loaded(Ask(_information->RequestQuestReleaseCondition, _target.QuestId.value_or(-1)));
        busy.Hide();
        if (!condition) co_return false;
        // Before joining, an open quest passes silently. Explain passes false and so shows the
        // window even if the condition is met by now.
        if (!condition->IsAchieved || !doNotOpenIfAchieved) {
            const QuestRow* const quest = RowOf(_target.QuestId);
            co_await OpenWindow(_conditionWindow, {},
                                ReleaseCondition(*condition, quest ? quest->QuestGroupId : 0));
        }
        co_return condition->IsAchieved;
    }

    Routine<> NoticeQuestAcceptConditionDialogRoutine() {
        Busy busy;
        const auto condition =
            co_await Loaded(Ask(_information->RequestQuestAcceptCondition, _target.QuestId.value_or(-1)));
        busy.Hide();
        if (!condition) co_return;
        co_await OpenWindow(_conditionWindow, {},
                            QuestConditionOrder{.ConditionType = QuestConditionType::Accept,
                                                .QuestAcceptanceCondition = *condition});
    }

    const Whereabouts _target;
    const Door _conditionWindow;
    // Empty until MayJoinQuest finds a quest to join; Run then takes the price from it.
    std::optional<int32_t> _questToJoin;

    Receiver<QuestInprogressMediator> _inProgress;
    Receiver<QuestReceptionMediator> _reception;
    Receiver<QuestInformationMediator> _information;
    Receiver<PlayerCurrencyOperationMediator> _paying;
};

}

// The first case that fits wins: logged out, no quest, drawn quest, then the accepted one.
std::string Whereabouts::Text() const {
    if (!IsLoggedIn) return UiCommunicationText::Reference(LoggedOut);
    if (!QuestId) return UiCommonText::Reference(OnNoQuest);
    if (LottedQuestId) return Data::Master().QuestTable->FindOrDefault(*LottedQuestId).Name;
    // The name is shown only if quest, group, map and node are all found and the node does not
    // hide it. A gap anywhere in that chain gives the text for a secret place.
    const QuestRow* const quest = RowOf(QuestId);
    const auto* const group =
        quest ? Data::Master().ExcelQuestGroupTable->Find(quest->QuestGroupId) : nullptr;
    const auto* const map = group ? Data::Master().QuestMapLayoutTable->Find(group->QuestMapId) : nullptr;
    const auto* const node = map ? map->FindNode(quest->ID) : nullptr;
    return node && !node->IsHideQuestName ? quest->Name : UiCommunicationText::Reference(SecretPlace);
}

// Depends on nothing but the two ids. Target 7 and own 7 give QuestChaseWarp, 7 and 5 QuestRetire,
// 7 and none QuestAcceptAndWarp, none and 5 QuestRetireAndChaseWarp, none and none
// TownChannelWarp.
Pattern FriendWarp::PatternOf(std::optional<int32_t> targetQuestId, std::optional<int32_t> ownQuestId) {
    if (!targetQuestId) return ownQuestId ? Pattern::QuestRetireAndChaseWarp : Pattern::TownChannelWarp;
    if (!ownQuestId) return Pattern::QuestAcceptAndWarp;
    return targetQuestId == ownQuestId ? Pattern::QuestChaseWarp : Pattern::QuestRetire;
}

Routine<bool> FriendWarp::WarpRoutine(Whereabouts target, Door conditionWindow,
                                      Delegate<void(bool)> expectTeleport) {
    // A local of this coroutine, so the attempt and its receivers last through all the waits in
    // Run.
    Attempt attempt(target, std::move(conditionWindow));
    co_return co_await attempt.Run(std::move(expectTeleport));
}

}
