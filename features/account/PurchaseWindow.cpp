/*
 * Runs the store window from loading the list to the notice of a purchase.
 * PurchaseWindowInitializeState has the controller load balance and products, then moves on or
 * closes the window with a dialog; PurchaseWindowSelectProductState then starts purchases and
 * restores. The controller owns the rows and does the work: a tap goes from a row through
 * OnClickPurchaseButton to ExecutePurchase, which checks whether the player may buy, asks for the
 * month of birth if it is not registered, buys, and updates the row. RestorePurchases, at the end,
 * needs no window.
 */
#include <algorithm>

#include "account/PurchaseUtil.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/analytics/AdSdk.h"
#include "data/events/Notices.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "features/account/InputAgeBody.h"
#include "features/account/PurchaseProductView.h"
#include "features/account/RestorePurchases.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "features/menus/pages/WebViewPopup.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/system/Apps.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

// The store, which sells the premium currency.
namespace Tovanel::UI {

using namespace Events;
using namespace QuelorLink;
using ::Network::DestinationPointInformation;
namespace PurchaseUtil = App::PurchaseUtil;
using ListCode = PurchaseUtil::GetProductsResult::ResultCode;

namespace {

constexpr int32_t BirthMonthDialogId = 180010000, AgeRefusedDialogId = 180010001, MinorDialogId = 180010002;
constexpr int32_t NoProductsDialogId = 180040000;
constexpr int32_t BoughtNoticeId = 180020020, BoughtWithBonusNoticeId = 180020021;
constexpr int32_t RestoredNoticeId = 180030010, NothingToRestoreNoticeId = 180030011;
constexpr int32_t NewsButtonId = 180010000;
constexpr int32_t ContactButtonId = 180010001, YesButtonId = 180010002, NoButtonId = 180000000;
// The store waits for the player, who may take his time, and a restore for every purchase in turn.
constexpr float LongestPurchase = 24 * 60 * 60;

struct ErrorDialog {
    int32_t DialogId;
    int32_t ButtonId = CommonButton::Ok;
};

ErrorDialog ErrorDialogOf(LinkPurchaseAvailableResultCode code) {
    using enum LinkPurchaseAvailableResultCode;
    switch (code) {
        case UnauthorizedClient:
            return {180000006};
        case ClientDisabled:
            return {180000002};
        case ServerDisabled:
            return {180000001, NewsButtonId};
        case StoreTypeDisabled:
            return {180000003, NewsButtonId};
        case PurchaseBanned:
            return {180000004, ContactButtonId};
        default:
            return {180000000};
    }
}

ErrorDialog ErrorDialogOf(LinkPurchaseResultCode code) {
    using enum LinkPurchaseResultCode;
    if (code == UnauthorizedClient) return {180020002};
    if (code == UserCanceled) return {180020003};
    // Codes outside the run from ProcessConflicted to ConsumeFailed share one general dialog.
    // Inside it the distance from the start picks the dialog: ProcessConflicted itself gives
    // 180020004, and the code two places after it 180020006. A code put into the middle of that
    // run would shift the dialogs of those behind it.
    if (code < ProcessConflicted || code > ConsumeFailed) return {180020001};
    // These dialogs follow each other as the codes do.
    return {180020004 + int32_t(code) - int32_t(ProcessConflicted),
            code == PurchaseDisabled ? NewsButtonId : CommonButton::Ok};
}

// A restore has its own set of dialogs, apart from DeliverFailed, which borrows the one of a
// purchase.
ErrorDialog RestoreErrorDialogOf(LinkPurchaseResultCode code) {
    using enum LinkPurchaseResultCode;
    switch (code) {
        case UnauthorizedClient:
            return {180030004};
        case ProcessConflicted:
            return {180030002};
        case ConsumeFailed:
            return {180030003};
        case DeliverFailed:
            return ErrorDialogOf(code);
        default:
            return {180030001};
    }
}

// Shows one button, which may open a page once the dialog is answered. The default is Ok, which
// opens nothing. The parameters are taken by value because the routine may still need them after
// the caller's temporaries are gone.
Routine<> ShowErrorDialog(ErrorDialog dialog, std::vector<FormatArgument> parameters) {
    const int32_t button =
        co_await DialogEvent::ShowRichAsync({.MasterDialogNotificationId = dialog.DialogId,
                                             .CommentFormatParameter = std::move(parameters),
                                             .MasterButtonIds = {dialog.ButtonId},
                                             .DefaultButton = CommonButton::Ok});
    if (button == ContactButtonId) Apps::Open(DestinationPointInformation::Get().ContactUrl());
    if (button == NewsButtonId) Apps::Open(DestinationPointInformation::Get().OfficialSiteUrl());
}

// Whether it is known that a restore has brought the player points. What another account has paid on this
// device arrives too, and is that one's.
bool HasGained(const PurchaseUtil::BalanceResult& before, const RestoreProductsAnswer& restored) {
    // Both balances have to be known before they are compared; if either is missing, the answer is
    // no. With 500 points before and 500 after, a restored purchase counts as no gain.
    return !restored.SucceededPurchases.empty() && before.Balance && restored.Balance &&
           PurchaseUtil::TovanelBalance(*restored.Balance).TotalPoint() > before.Balance->TotalPoint();
}

// The list and the balance, and the way from a tap on a product to its points.
class PurchaseWindowController final : public ModalWindowViewBase,
                                       public ICloseTriggerReceiver,
                                       public IUpdatableBehaviour {
  public:
    Types::PurchaseRoute Route{};
    // Raised by a tap on a row. The controller does not act on it by itself: it is heard only
    // while the select state is running.
    Event<const std::string&> OnClickPurchaseButton;

    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }
    void OnUpdate() override {
        // When a sale ends while the window is open, the list is fetched anew, so that it follows
        // what the store now offers.
        if (_nextEnd.HasPassed()) Start(Renew());
        // Worked out on each update because rows grey themselves out: the notice goes when the
        // last row with a bonus is sold out or its sale has ended.
        _bonusNotice->SetActive(
            std::ranges::any_of(_rows, [](const auto& row) { return row->HasBonus() && row->IsOnSale(); }));
    }

    Routine<ListCode> Initialize() {
        _rozizIvuvoCount->SetText(UnknownText());
        // The amount is written by ShowTotal alone, so it is subscribed before the balance is
        // requested. The answer to the request itself serves only to log a failure, and the
        // unknown text then stays.
        PurchaseUtil::SubscribeUpdateBalance(Bind<&PurchaseWindowController::ShowTotal>(this), true);
        PurchaseUtil::GetBalance().WhenDone([](const PurchaseUtil::BalanceResult& answer) {
            if (!answer.Balance) Log::Error(answer.Result.ToString());
        });
        const ListCode code = co_await InitializeProductList();
        // Set whatever the code is, so that a failed list does not leave the window waiting; the
        // initialize state decides from the code what happens next.
        _isInitialized = true;
        co_return code;
    }

    // Goes through the questions first and pays last, so the player can still turn back without a
    // purchase having begun. The id is taken by value because it is used after several waits, when
    // the row that sent it may be gone.
    Routine<> ExecutePurchase(std::string productId) {
        const std::optional<bool> isChild = co_await CheckAvailability();
        // None means that the matter has been settled already, by a dialog or by the player's own
        // choice, so nothing more is shown.
        if (!isChild) co_return;
        if (*isChild) {
            // A minor has to confirm first. No is the default button, so only a deliberate Yes
            // leads on to the purchase.
            const int32_t button =
                co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = MinorDialogId,
                                                 .MasterButtonIds = {NoButtonId, YesButtonId},
                                                 .DefaultButton = NoButtonId});
            if (button == NoButtonId) co_return;
        }

        Busy busy(LongestPurchase);
        const BuyProductAnswer bought = co_await PurchaseUtil::BuyProduct(productId, Route);
        // Hidden before any notice or dialog appears, so that the busy screen does not stay up
        // over what the player has to answer.
        busy.Hide();
        if (bought.Result.IsSuccess()) co_return OnBought(bought);
        // The order matters to the dialog's text: the code comes first, and total and limit follow
        // only when the answer carries restrictions.
        std::vector<FormatArgument> parameters = {bought.Result.CodeValue()};
        if (bought.Restrictions)
            parameters.insert(parameters.end(), {bought.Restrictions->Total, bought.Restrictions->Limit});
        co_await ShowErrorDialog(ErrorDialogOf(bought.Result.Code()), std::move(parameters));
    }

    Routine<> ExecuteRestore() {
        Busy busy(LongestPurchase);
        const RestoreProductsAnswer restored = co_await PurchaseUtil::Restore();
        const bool hasRestored = !restored.SucceededPurchases.empty();
        // Restored purchases may change the remaining counts, so the list is loaded again while
        // the busy screen still stands.
        if (hasRestored) co_await Renew();
        busy.Hide();
        // A restore can succeed in part, so notice and error do not exclude each other. Two
        // purchases brought and then a failure gives the restored notice and the error dialog;
        // none and a failure gives the dialog alone; none and success says that there was nothing
        // to restore.
        if (hasRestored || restored.Result.IsSuccess())
            SimpleNotificationEvent::Post(hasRestored ? RestoredNoticeId : NothingToRestoreNoticeId);
        if (!restored.Result.IsSuccess())
            co_await ShowErrorDialog(RestoreErrorDialogOf(restored.Result.Code()),
                                     {restored.Result.CodeValue()});
    }

    FIELDS_AFTER(ModalWindowViewBase, _productListView, _purchaseProductViewPrefab, _inputAgeBodyPrefab,
                 _rozizIvuvoCount, _bonusNotice);

  private:
    bool ShowTotal(UpdateBalanceEvent& balance) {
        _rozizIvuvoCount->SetText(AmountText(balance.TotalPoint));
        return true;
    }

    // For a list that is already on show: a failure is only notified, and the window stays open,
    // unlike at the first load.
    Routine<> Renew() {
        if (co_await InitializeProductList() != ListCode::Success) NotifyNotLoaded();
    }

    Routine<ListCode> InitializeProductList() {
        auto [code, products] = co_await PurchaseUtil::GetProducts();
        // Leaves before anything is cleared, so a failed reload keeps the rows that were there.
        if (code != ListCode::Success) co_return code;
        // Stable, so products with the same Order keep the sequence in which they came.
        std::ranges::stable_sort(products, {}, &Types::Product::Order);
        _rows.clear();
        _productListView->DestroyChildren();
        // The ends of the old list must go too, or a sale that is no longer listed could still set
        // off a reload.
        _nextEnd.Clear();
        for (const Types::Product& product : products) {
            if (product.SalesTerm) _nextEnd.Add(product.SalesTerm->EndAt);
            _rows.emplace_back(Instantiate(_purchaseProductViewPrefab, _productListView.Get()));
            // The row keeps this delegate, so it is bound to the life of the controller and does
            // nothing once that is gone.
            _rows.back()->Setup(product, WhileAlive(*this, [this](const std::string& id) {
                                    OnClickPurchaseButton.Raise(id);
                                }));
        }
        // Only after the whole list stands, because moving a row to the end while others are still
        // being added would leave it in the middle. With A and C sold out, A B C D becomes B C D A
        // and then B D A C, so the sold out rows keep their order among themselves.
        for (const auto& row : _rows) row->UpdateListOrder();
        co_return code;
    }

    // Whether the player is a minor; none where he may not buy, or has thought better of it.
    Routine<std::optional<bool>> CheckAvailability() {
        const PurchaseAvailableAnswer available = co_await WhileBusy(PurchaseUtil::CheckPurchaseAvailable());
        if (available.Result.IsSuccess()) co_return available.IsChild;
        // A missing month of birth is no refusal: once it is registered, that answer also tells
        // whether the player is a minor, and the purchase goes on without a second check.
        if (available.Result.Code() == LinkPurchaseAvailableResultCode::BirthDateNotRegistered)
            co_return co_await RegisterBirthMonth();
        co_await ShowErrorDialog(ErrorDialogOf(available.Result.Code()), {available.Result.CodeValue()});
        co_return std::nullopt;
    }

    Routine<std::optional<bool>> RegisterBirthMonth() {
        InputAgeBody* const body = Instantiate(_inputAgeBodyPrefab);
        // Taken before the dialog opens, because the body is not to be touched after the wait; the
        // shared result stays readable even if the body is gone.
        const std::shared_ptr<const BirthMonth> born = body->Result;
        const int32_t button =
            co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = BirthMonthDialogId,
                                             .MasterButtonIds = {CommonButton::Decide},
                                             .DefaultButton = CommonButton::Cancel,
                                             .DialogBody = &body->Object()});
        if (button == CommonButton::Cancel) co_return std::nullopt;
        // Decide can be pressed only while the fields are valid, and the same check has then
        // written their month to the result, so born holds what the player last saw.
        const auto [result, isChild] = co_await WhileBusy(PurchaseUtil::InputAge(born->Year, born->Month));
        if (result.IsSuccess()) co_return isChild;
        const bool refused = result.Code() == LinkResultCode::UnauthorizedClient;
        co_await ShowErrorDialog({refused ? AgeRefusedDialogId : BirthMonthDialogId}, {result.CodeValue()});
        co_return std::nullopt;
    }

    // Takes name, price and bonus from the row that was bought, since the answer is used here only
    // for the id and the points.
    void OnBought(const BuyProductAnswer& bought) {
        std::string name;
        int64_t price = 0;
        bool hasBonus = false;
        for (const auto& row : _rows) {
            if (row->IsMatchProductId(bought.ProductId)) {
                name = row->Name();
                price = row->Price();
                hasBonus = row->HasBonus();
                // Unlike a restore, a purchase does not load the list again, so the count is
                // lowered here. If it was 1, it is now 0, and UpdateListOrder sends the row to the
                // end at once.
                row->ConsumeRemainCount();
            }
            row->UpdateListOrder();
        }
        App::AdSdk::SendPurchaseEvent(price, bought.PurchasedPoints);
        SimpleNotificationEvent::Post(hasBonus ? BoughtWithBonusNoticeId : BoughtNoticeId, {name});
    }

    Ref<SceneObject> _productListView, _bonusNotice;
    Asset<PurchaseProductView> _purchaseProductViewPrefab;
    Asset<InputAgeBody> _inputAgeBodyPrefab;
    Ref<UITextReference> _rozizIvuvoCount;
    std::vector<Ref<PurchaseProductView>> _rows;
    // Filled anew with each loaded list from the ends of its sales; OnUpdate watches it.
    Data::EventScheduleExtensions::NextEnd _nextEnd;
    bool _isInitialized = false;
};

class PurchaseWindowState : public UIBehaviour {
  protected:
    PurchaseWindowController& Controller() const { return Need(FindUIBehaviour<PurchaseWindowController>()); }
};

class PurchaseWindowInitializeState final : public PurchaseWindowState {
  public:
    void OnStart() override { Start(Initialize()); }
    FIELDS_AFTER(PurchaseWindowState, _toSelectProduct);

  private:
    Routine<> Initialize() {
        Busy busy;
        const ListCode code = co_await Controller().Initialize();
        // The busy screen goes before either way out, the next state or the dialog.
        busy.Hide();
        if (code == ListCode::Success) co_return Transition(_toSelectProduct);
        // Without products there is nothing to choose from, so the window closes and the dialog
        // that gives the code stands without it.
        CloseWindow();
        DialogEvent::ShowRich({.MasterDialogNotificationId = NoProductsDialogId,
                               .CommentFormatParameter = {int32_t(code)},
                               .MasterButtonIds = {CommonButton::Ok},
                               .DefaultButton = CommonButton::Ok});
    }

    UITransitionDestination _toSelectProduct;
};

class PurchaseWindowSelectProductState final : public PurchaseWindowState {
  public:
    void OnCreated() override {
        Wire(_shikinButton, [] { ShowWebPage(DestinationPointInformation::Get().ShikinUrl()); });
        Wire(_tokusyoButton, [] { ShowWebPage(DestinationPointInformation::Get().TokusyoUrl()); });
        WireRoutine(_restoreButton, Bind<&PurchaseWindowSelectProductState::Restore>(this));
    }

    void OnStart() override {
        // Lives only from OnStart to OnEnd, so a tap outside this state starts no purchase. The
        // purchase itself runs as a routine of this state.
        _purchase = Controller().OnClickPurchaseButton.Add(
            [this](const std::string& productId) { Start(Controller().ExecutePurchase(productId)); });
    }
    void OnEnd() override { _purchase.End(); }

    FIELDS_AFTER(PurchaseWindowState, _shikinButton, _tokusyoButton, _restoreButton);

  private:
    Routine<> Restore() { return Controller().ExecuteRestore(); }

    Ref<UIButton> _shikinButton, _tokusyoButton, _restoreButton;
    Subscription _purchase;
};

struct OpenPurchaseWindowTransition final : ModalWindowWithArgTransition {
    void OnStart() override {
        ModalWindowWithArgTransition::OnStart();
        // Hands the route over to the controller, which passes it on with each purchase. If the
        // source gives none, Route keeps its initial value.
        if (const auto* route = TrySourceValue<Types::PurchaseRoute>())
            Need(GetDestinationParentUIBehaviour<PurchaseWindowController>()).Route = *route;
    }
};

COMPONENT(PurchaseWindowController);
COMPONENT(PurchaseWindowInitializeState);
COMPONENT(PurchaseWindowSelectProductState);
COMPONENT(OpenPurchaseWindowTransition);

}

Routine<> RestorePurchases() {
    // Must be read before the restore, since HasGained compares the totals on both sides of it. If
    // it can't be read, the restore still runs, only without a notice of a gain.
    const PurchaseUtil::BalanceResult before = co_await PurchaseUtil::GetBalance();
    const RestoreProductsAnswer restored = co_await PurchaseUtil::Restore();
    if (HasGained(before, restored)) SimpleNotificationEvent::Post(RestoredNoticeId);
    // It can't be had by another try: only now can the player hear of it.
    if (restored.Result.Code() == LinkPurchaseResultCode::DeliverFailed)
        co_await ShowErrorDialog(RestoreErrorDialogOf(restored.Result.Code()), {restored.Result.CodeValue()});
}

}
