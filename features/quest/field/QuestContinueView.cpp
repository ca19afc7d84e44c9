/*
 * Runs the window that offers a knocked out player the choice between reviving and leaving the
 * quest. The mediator's notice opens it: SetupView picks the price and draws the offer, and
 * CountOwned draws it again once the owned amount is known. _price and _isOutOfContinues are set
 * there and decide in ShowOffer whether the revive button can be pressed. Each button runs a
 * routine that sends its request, and a refusal is reported only while the window is still open.
 */
#include "features/quest/field/QuestContinueView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "features/quest/QuestUtility.h"
#include "platform/core/Waits.h"
#include "platform/scene/StyleSheet.h"
#include "ui/framework/BackKey.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

COMPONENT(QuestContinueView);

namespace {

using Events::CommonButton, Events::DialogEvent, QuestUtility::Text;
using Kind = Types::QuestContinueResourceKind;

constexpr int32_t GiveupDialogId = 110000000, BackToTownDialogId = 110000002, ConfirmDialogId = 110010000,
                  FailureDialogId = 110010001;
constexpr int32_t YesId = 110010000, NoId = 110000001;
constexpr int32_t FreeTextId = 80000000, RetireTextId = 80000003, CountTextId = 80000004,
                  UnlimitedTextId = 80000006, CostTextId = 80000007, ShortageTextId = 80000008,
                  OwnedTextId = 80000009, AmountTextId = 80000010, GuildCoinTextId = 80000011,
                  BackToTownTextId = 80000012;

// Only YesId counts as consent; whatever else the dialog returns is taken as a no.
Routine<bool> Confirm(int32_t dialogId, std::vector<FormatArgument> parameters = {}) {
    const int32_t button = co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = dialogId,
                                                            .CommentFormatParameter = std::move(parameters),
                                                            .MasterButtonIds = {NoId, YesId},
                                                            .DefaultButton = NoId,
                                                            .AutoCloseWhenQuestEnd = true});
    co_return button == YesId;
}

}

void QuestContinueView::OnCreated() {
    _windowRoot->SetActive(false);
    WireRoutine(_reviveButton, Bind<&QuestContinueView::OnClickedReviveButton>(this));
    WireRoutine(_giveupButton, Bind<&QuestContinueView::OnClickedGiveupButton>(this));
}

void QuestContinueView::OnStart() {
    _registration.Start(*this, Listen());
    Foundation::EventBus::Subscribe<BackKeyEvent>(Bind<&QuestContinueView::OnBackKey>(this));
}

// The window notices can be heard only after _knockedOut is registered, so that one is awaited
// first.
Routine<> QuestContinueView::Listen() {
    co_await _knockedOut.Registered();
    Register(_reception, _inprogress, _purse);
    using M = World::KnockedOutWindowMediator;
    _knockedOut.Hear(&M::NotifyShowKnockedOutWindow,
                     Bind<&QuestContinueView::OnReceiveShowKnockedOutWindowNotify>(this));
    // The debug notice borrows the first quest of the table. With neither limit nor resources it
    // shows an unlimited, free revival.
    _knockedOut.Hear(&M::NotifyShowDebugKnockedOutWindow, [this] {
        OnReceiveShowKnockedOutWindowNotify(Data::Master().QuestTable->items.front().ID, {}, {}, true, {});
    });
    _knockedOut.Hear(&M::NotifyHideKnockedOutWindow,
                     Bind<&QuestContinueView::OnReceiveHideKnockedOutWindowNotify>(this));
}

void QuestContinueView::OnEnd() {
    Foundation::EventBus::Unsubscribe<BackKeyEvent>(Bind<&QuestContinueView::OnBackKey>(this));
    _registration.Stop();
    _setup.Stop();
    _counting.Stop();
    Unregister(_knockedOut, _reception, _inprogress, _purse);
}

// The key is taken only while the give-up button is visible, so a closed window or an unfinished
// tutorial leaves it untouched. IsTaken carries the outcome; the return value is true either way.
bool QuestContinueView::OnBackKey(BackKeyEvent& key) {
    if (key.IsTaken || !_giveupButton->Object().IsActiveInHierarchy()) return true;
    key.IsTaken = true;
    _giveupButton->Press();
    return true;
}

void QuestContinueView::OnReceiveShowKnockedOutWindowNotify(int32_t questMasterId,
                                                            std::optional<int32_t> usedCount,
                                                            std::optional<int32_t> continueCountLimit,
                                                            bool showContinueButton,
                                                            const Resources& resources) {
    const QuestRow* const quest = QuestUtility::FindQuest(questMasterId);
    _isSearch = quest && quest->QuestKind == Types::QuestKind::Search;
    _giveupButtonText->SetText(Text(_isSearch ? BackToTownTextId : RetireTextId));
    _giveupButton->Object().SetActive(App::AccountAgent::Get().IsTutorialCompleted());

    std::optional<int32_t> left;
    // A limit of 3 with 1 used leaves 2, and with 4 used it leaves 0 rather than -1. Without a
    // limit the value stays empty, which means unlimited.
    if (continueCountLimit) left = std::max(*continueCountLimit - usedCount.value_or(0), 0);
    _continueCountText->SetText(left ? Text(CountTextId, *left) : Text(UnlimitedTextId));
    _continueCountText->Object().SetActive(showContinueButton);
    _setup.Start(*this, SetupView(left, resources));
}

// Both routines stop before the window is hidden, so a late count does not redraw a closed offer.
void QuestContinueView::OnReceiveHideKnockedOutWindowNotify() {
    _setup.Stop();
    _counting.Stop();
    _windowRoot->SetActive(false);
}

// The resources are copied into the routine, which can outlast the notice that brought them.
Routine<> QuestContinueView::SetupView(std::optional<int32_t> continuesLeft, Resources resources) {
    // An empty value does not equal 0, so unlimited continues never count as used up.
    _isOutOfContinues = continuesLeft == 0;
    _price.reset();
    // Kinds other than Ticket and GuildCoin are passed over, and the last match wins. If none
    // matches, _price stays empty and the revival is free.
    for (const Types::QuestContinueResource& resource : resources) {
        const Kind kind = resource.QuestContinueResourceKind;
        if (kind == Kind::Ticket || kind == Kind::GuildCoin) _price = resource;
    }
    // The offer is drawn before the owned amount has been asked for, so the window does not open
    // with the text of an earlier knockout.
    ShowOffer({});
    if (_price) _counting.Start(*this, CountOwned());
    _windowRoot->SetActive(true);
    _window->Show();
    // A finger that was still fighting chooses nothing here.
    co_await BlockUntilHandsRest();
}

// Whoever fights for the first time since his login may not know yet what he has.
Routine<> QuestContinueView::CountOwned() {
    // If the request fails, the offer stays as it was first drawn.
    auto owned = co_await Ask(_purse->RequestPlayerCurrencyItem, PriceItem().Category, PriceItem().Id);
    if (owned) ShowOffer(owned.Value<0>());
}

// Requires a price: _price is read without a check here and in PriceName, so callers test it
// first.
ItemValue QuestContinueView::PriceItem() const {
    return _price->QuestContinueResourceKind == Kind::Ticket
               ? ItemValue{Types::ItemCategory::Ticket, int32_t(_price->MasterId.value_or(0))}
               : ItemValue{Types::ItemCategory::GuildCoin};
}

std::string QuestContinueView::PriceName() const {
    return _price->QuestContinueResourceKind == Kind::Ticket
               ? UiItem::ToName(PriceItem().Category, PriceItem().Id)
               : Text(GuildCoinTextId);
}

void QuestContinueView::ShowOffer(OwnedAmount owned) {
    const bool isShort = _price && owned.IsShortOf(_price->Amount);
    std::string description = Text(FreeTextId);
    if (_price) {
        description = Text(CostTextId, PriceName(), Text(AmountTextId, _price->Amount)) + "\n" +
                      (isShort ? Text(ShortageTextId, PriceName()) + "\n" : "") +
                      Text(OwnedTextId, PriceName(), QuestUtility::GetOwnedText(owned));
    }
    // With no continues left, a free offer hides its text, while a priced one keeps it so that
    // cost and holdings can still be read.
    const bool ableToRevive = !isShort && !_isOutOfContinues;
    _continueDescriptionText->SetText(description);
    _continueDescriptionText->SetColor(StyleSheet::ColorOf(_price ? "ink" : "seaFoot"));
    // It would promise what the button denies.
    _continueDescriptionText->Object().SetActive(ableToRevive || _price);
    _reviveButton->SetInteractable(ableToRevive);
}

Routine<> QuestContinueView::OnClickedReviveButton() {
    // A free revival is requested at once; only a price needs confirming.
    if (_price) {
        std::vector<FormatArgument> price{PriceName(), Text(AmountTextId, _price->Amount)};
        if (!co_await Confirm(ConfirmDialogId, std::move(price))) co_return;
    }
    Busy busy;
    // The window goes when the character gets up; until then it must not be paid for again.
    if (co_await Ask(_reception->RequestContinueQuest)) {
        // A count that arrived now would run ShowOffer, which could enable the button again and
        // allow a second payment.
        _counting.Stop();
        co_return _reviveButton->SetInteractable(false);
    }
    busy.Hide();
    // The window may have been closed while the request was under way, and then the failure no
    // longer concerns the player.
    if (!_windowRoot->IsActive()) co_return;
    co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = FailureDialogId,
                                     .MasterButtonIds = {CommonButton::Ok},
                                     .DefaultButton = CommonButton::Ok});
}

Routine<> QuestContinueView::OnClickedGiveupButton() {
    // Copied because another knockout notice could change _isSearch during the dialog; the
    // question asked and the request sent must agree.
    const bool isSearch = _isSearch;
    if (!co_await Confirm(isSearch ? BackToTownDialogId : GiveupDialogId)) co_return;
    // Hides the quest progress before the request goes out; the call with false below restores it
    // on failure.
    OnRetireTap(true);
    Busy busy;
    // Both requests report to the same question, though advancing takes one more failure callback
    // than retiring.
    Question<int64_t> leaving;
    const bool isAsked = isSearch
                             ? _inprogress->RequestAdvanceQuestState(
                                   leaving.Success(), leaving.Failure<int64_t>(), leaving.Failure())
                             : _reception->RequestRetireQuest(leaving.Success(), leaving.Failure<int64_t>());
    // A request that was not accepted is not waited for and is handled like a failed one.
    if (!isAsked || !co_await std::move(leaving)) {
        busy.Hide();
        // The quest has ended by itself meanwhile.
        if (!_windowRoot->IsActive()) co_return;
        OnRetireTap(false);
        co_return QuestUtility::NotifyLeavingFailed();
    }
    // There is nothing left to choose, though the server may take a moment to say so.
    _windowRoot->SetActive(false);
}

}
