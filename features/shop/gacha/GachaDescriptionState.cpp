/*
 * Shows one gacha with its banner, pickups, extra prizes and ways to pay, and carries a draw from
 * the press to its presentation. Fill builds the page from the selection in GachaSharedValue, and
 * runs again when Renew has fetched a new round after the schedule's end. A press goes through
 * OnClickPayment to Draw and RequestDraw, which gathers the prizes in _effectOrder; on success the
 * page moves on, and GetGachaEffectOrder hands that order over. A content stop, a closed schedule
 * or a refusal shows a notice and then goes back.
 */
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "features/shop/gacha/Gacha.h"
#include "features/shop/gacha/GachaEffectOrder.h"
#include "features/shop/gacha/GachaViews.h"
#include "platform/core/Waits.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/shops/GachaMediator.h"

namespace Tovanel::UI {

namespace {

using Types::GachaResultCode;
using Types::ItemCategory;
using World::PlayerCurrencyBagMediator;

// The page of one gacha. A press on a way to pay draws at once.
class GachaDescriptionState final : public OfferPage,
                                    public IGachaIdGet,
                                    public IGachaEffectOrderGet,
                                    public IUpdatableBehaviour {
    using Self = GachaDescriptionState;

  public:
    int64_t GetGachaId() override { return Need(_sharedValue->w_selectGacha).MasterGachaId; }
    GachaEffectOrder GetGachaEffectOrder() override { return _effectOrder; }

    void OnCreated() override {
        Wire(_probabilityButton, WhileAlive(*this, [this] { Transition(_toProbability); }));
        Wire(_storeButton, [] { OpenPurchaseWindow(Types::PurchaseRoute::Gacha); });
    }

    void OnStart() override {
        // Registered before Fill, because the cost buttons ask for their balances through this
        // receiver.
        _currencies.Register();
        _currencies.Hear(&PlayerCurrencyBagMediator::NotifyCurrencyItemHandler,
                         Bind<&Self::OnReceiveCurrencyItemNotify>(this));
        Screen().SetBackButton(ExitButtonType::Return, Bind<&Self::OnButtonBack>(this));
        FadeIn();
        Fill(Need(_sharedValue->w_selectGacha));
    }
    void OnUpdate() override {
        if (_nextEnd.HasPassed()) _loading.Start(*this, Renew());
    }

    FIELDS_AFTER(OfferPage, _sharedValue, _toBack, _toProbability, _toEffect, _viewBanner, _pickupsController,
                 _textNote, _costButtons, _probabilityButton, _storeButton, _gachaResource, _extraPrizeViews);

  private:
    void OnLeave() override { Screen().ResetBackButton(); }

    void OnButtonBack() {
        if (IsEnable()) Transition(_toBack);
    }

    Routine<> LeaveAfter(Routine<> notice) {
        co_await std::move(notice);
        OnButtonBack();
    }

    // The next round counts its draws anew. One that is over for good stays, and says so at the next press.
    Routine<> Renew() {
        World::Receiver<World::GachaMediator> gachas;
        gachas.Register();
        const auto answer = co_await Ask(gachas->RequestGachaGetHandler, GetGachaId());
        // A draw may bring a fresh gacha of its own, so an answer that comes in the middle of one
        // is dropped rather than changing the page under it.
        if (!answer || _drawing.Running()) co_return;
        const auto& [gacha, pickups] = *answer;
        if (!gacha) co_return;
        _sharedValue->UpdateGachaList(*gacha);
        // Has to precede Fill, which takes the pickups from the shared value and not from the
        // answer.
        _sharedValue->SelectGacha(gacha, pickups);
        Fill(*gacha);
    }

    void Fill(const Types::Gacha& gacha) {
        _nextEnd.Add(gacha.EventSchedule);
        _textNote->SetText(gacha.GachaDescription);
        // The number of views is fixed: with two prizes and three views the third is hidden, and
        // prizes beyond the last view are not shown.
        for (size_t i = 0; i < _extraPrizeViews.size(); ++i) {
            _extraPrizeViews[i]->Object().SetActive(i < gacha.OmakeItems.size());
            if (i < gacha.OmakeItems.size()) _extraPrizeViews[i]->Setup(gacha.OmakeItems[i], true);
        }
        for (size_t i = 0; i < _costButtons.size(); ++i) {
            // Hidden first, so that a refill with fewer payments leaves no button of the last
            // round behind.
            _costButtons[i]->Object().SetActive(false);
            if (i < gacha.GachaPayments.size()) SetUpCostButton(*_costButtons[i], gacha.GachaPayments[i]);
        }
        _storeButton->Object().SetActive(std::ranges::count(gacha.GachaPayments,
                                                            Types::GachaConsumedItemCategory::RozizIvuvo,
                                                            &Types::GachaPayment::GachaConsumedItemCategory));
        _viewBanner->Setup(gacha);
        // Sorted in place, so the shared list keeps this order too. Pickups with equal numbers
        // stay in the order they came in.
        std::ranges::stable_sort(_sharedValue->w_selectPickups, {}, &Types::GachaPickup::SequenceNumber);
        _pickupsController->Initialize(_sharedValue->w_selectPickups);
        if (IsStopped(gacha.ContentStop)) Start(LeaveAfter(Gacha::ContentStopNoticeDialogRoutine()));
    }

    void SetUpCostButton(GachaCostButton& button, const Types::GachaPayment& payment) {
        button.Setup(payment, _gachaResource->CurrencyOf(payment));
        button.OnClickAction = Bind<&Self::OnClickPayment>(this);
        const ItemValue currency = Gacha::ItemValue(payment);
        // The currency is copied because the answer may come after the payment's reference has
        // ended. The button is captured by reference, which is why the callback is tied to its
        // life below.
        const auto take = [&button, currency](int64_t num, int64_t, int64_t) {
            button.TrySetHaveCurrency(currency.Category, currency.Id, num);
        };
        _currencies->RequestPlayerCurrencyItem(currency.Category, currency.Id, WhileAlive(button, take), {});
    }

    void OnReceiveCurrencyItemNotify(ItemCategory category, int32_t masterId, int64_t num, int64_t, int64_t) {
        for (const Ref<GachaCostButton>& button : _costButtons)
            button->TrySetHaveCurrency(category, masterId, num);
    }

    void OnClickPayment(const Types::GachaPayment& payment) {
        // Two fingers may press two buttons in one frame.
        if (!IsEnable() || _drawing.Running()) return;
        const auto& gacha = _sharedValue->w_selectGacha;
        // The schedule is checked at the press, since the page may have stayed open past its end.
        // The notice takes the same slot as a draw, so further presses are ignored until it is
        // done.
        _drawing.Start(*this, gacha && Data::EventScheduleExtensions::IsOpen(gacha->EventSchedule)
                                  ? Draw(gacha->MasterGachaId, payment)
                                  : LeaveAfter(Gacha::ClosingNoticeDialogRoutine()));
    }

    // The payment is a copy because the routine runs on after the press callback has returned.
    Routine<> Draw(int64_t gachaId, Types::GachaPayment payment) {
        const GachaResultCode code = co_await RequestDraw(gachaId, payment);
        if (code != GachaResultCode::Success)
            co_return co_await LeaveAfter(ShowOfferNotice(Gacha::RefusalDialogId(code), {int32_t(code)}));
        Transition(_toEffect);
    }

    // Silence ends with the touch block's patience, in the error scene.
    Routine<GachaResultCode> RequestDraw(int64_t gachaId, Types::GachaPayment payment) {
        // Cleared so that HasAny below speaks of this draw and not of the last one.
        _effectOrder = {};
        // The block and the busy sign are locals, so they last until the routine ends, whichever
        // return it takes.
        const TouchBlock block(float(
            Data::Master().CommonParametersTable->GetInt("GACHA_PRODUCTION_TOUCH_BLOCKER_TIMEOUT_SEC")));
        const BusyIfSlow slow;
        World::Receiver<World::GachaMediator> gachas;
        World::Receiver<World::PlayerCurrencyOperationMediator> paying;
        Register(gachas, paying);
        // Listening starts before the request is sent, so prizes that arrive ahead of the answer
        // are caught.
        gachas.Hear(&World::GachaMediator::NotifyGachaObtainedItem,
                    Bind<&Self::OnNotifyGachaObtainedItem>(this));
        const auto answer = co_await Ask(paying->RequestGachaDraw, gachaId, payment.GachaConsumedItemCategory,
                                         payment.GachaConsumedItemMasterId, payment.GachaConsumedItemAmount);
        if (!answer) co_return GachaResultCode::Failure;
        const auto& [gacha, code, left, effectId] = *answer;
        _effectOrder.Id = int32_t(effectId);
        // The answer and the prizes arrive separately. A success waits for at least one set, or
        // the presentation would open with nothing to show; a refusal doesn't wait.
        if (code == GachaResultCode::Success) co_await Until([this] { return _effectOrder.HasAny(); });
        // Not tied to success: a gacha that comes with a refusal is taken over as well. The
        // pickups stay as they are.
        if (gacha) {
            _sharedValue->UpdateGachaList(*gacha);
            _sharedValue->w_selectGacha = gacha;
        }
        co_return code;
    }

    void OnNotifyGachaObtainedItem(const Types::ObtainedItemSet* byGacha,
                                   const Types::ObtainedItemSet* byOmake,
                                   const Types::ObtainedItemSet* byAppendix) {
        _effectOrder.Add(byGacha, byOmake, byAppendix);
    }

    Ref<GachaSharedValue> _sharedValue;
    UITransitionDestination _toBack, _toProbability, _toEffect;
    Ref<GachaListItemView> _viewBanner;
    Ref<GachaPickupsController> _pickupsController;
    Ref<TextElement> _textNote;
    std::vector<Ref<GachaCostButton>> _costButtons;
    Ref<UIButton> _probabilityButton, _storeButton;
    Asset<GachaResource> _gachaResource;
    std::vector<Ref<ExtraPrizeView>> _extraPrizeViews;

    World::Receiver<PlayerCurrencyBagMediator> _currencies;
    // A member, because it is read for the presentation after RequestDraw has ended.
    GachaEffectOrder _effectOrder;
    RoutineSlot _drawing;
    Data::EventScheduleExtensions::NextEnd _nextEnd;
};
COMPONENT(GachaDescriptionState);

}

}
