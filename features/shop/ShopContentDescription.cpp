/*
 * Shows one ware in a modal window, compares it with what the player holds and carries out the
 * purchase. The order's model is shared with the opener, and SetupRoutine fills the views from it
 * once the comparison is through. From then on the balance follows the currency notices and
 * decides whether the purchase button works. A purchase runs from the confirmation through the
 * request to the notice of the obtained items, then refreshes the model and closes the window with
 * the server's answer.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "features/rewards/RewardFace.h"
#include "features/rewards/UniversalRewardEffect.h"
#include "features/shop/OfferScreen.h"
#include "features/shop/ShopViews.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/shops/ShopMediator.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;
using Types::ShopResultCode;
using World::PlayerCurrencyBagMediator;

// A refusal's dialog is found by adding its result code to FirstRefusalDialogId, so those dialogs
// have to keep the numbering of ShopResultCode.
constexpr int32_t ConfirmDialogId = 210030010, WasteDialogId = 210030011, FirstRefusalDialogId = 210020000;
constexpr int32_t BuyButtonId = 210010000;

Routine<> TellRefusal(ShopResultCode code) {
    // A code without a name here gets the dialog of Failure, but its text is still given the
    // number that came.
    const bool isKnown = FromName<ShopResultCode>(NameOf(code)).has_value();
    const int32_t dialogId = FirstRefusalDialogId + int32_t(isKnown ? code : ShopResultCode::Failure);
    std::vector<FormatArgument> title;
    if (code == ShopResultCode::ContentStopShopContents) title.emplace_back(dialogId);
    return ShowOfferNotice(dialogId, {int32_t(code)}, title);
}

// One thing of a set, with a word on it where the player has it, or where it would be lost.
class ShopShowcaseItem final : public Component {
  public:
    Ref<RewardCardView> card;
    Ref<SceneObject> veil, held;
    Ref<TextElement> caution;
    FIELDS(card, veil, held, caution);

    void Setup(const SetElement& element, SetElementStatus status, bool isHeld) {
        held->SetActive(isHeld);
        caution->SetText(Shop::SetElementStatusToString(status));
        // Reads back the text just set, so these lines can't change places: the veil lies over the
        // item only where all of it would be lost.
        veil->SetActive(!caution->Text().empty());
        Start(card->SetupReward(element.ItemCategory, element.ItemId, element.Amount));
    }
};
COMPONENT(ShopShowcaseItem);

// Describes a ware and sells it.
class ShopContentDescriptionMainState final : public ModalWindowViewBase,
                                              public ICloseTriggerReceiver,
                                              public IItemDetailPopupLookup {
    using Self = ShopContentDescriptionMainState;

  public:
    void SetShopContentDescriptionOrder(const ShopContentDescriptionOrder& order) {
        _model = order.ShopContentModel;
        Start(SetupRoutine());
    }
    bool IsInitialized() const override { return _isInitialized; }
    std::shared_ptr<ItemModel> GetItemModel() override { return _forItemDescription; }

    void OnCreated() override {
        WireRoutine(_buttonPurchase, Bind<&Self::OnClickPurchase>(this));
        // Any other reason stands above it.
        _buttonPurchase->OnDisableButtonClick += WhileAlive(*this, [this] {
            const ItemValue currency = _model->Currency();
            if (_model->UnavailableText().empty() && _balance.IsShortOf(_model->Price()))
                Events::NotifyShortOf(UiItem::ToName(currency.Category, currency.Id));
        });
        Wire(_buttonDescription, Bind<&Self::OnClickItemDescription>(this));
        Wire(_storeButton, [] { OpenPurchaseWindow(Types::PurchaseRoute::Shop); });
        Wire(_closeButton, Bind<&Self::OnCloseTriggered>(this));
    }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _toItemDescription, _textName, _textDescription, _viewContentIcon,
                 _nodeShowcaseBlock, _scrollShowcase, _sampleShowcaseContent, _iconStatusBlockCost,
                 _textStatusBlockCost, _iconStatusBlockHave, _textStatusBlockHave, _stockBlock,
                 _textStatusBlockStock, _textUnavailable, _buttonDescription, _buttonPurchase, _storeButton,
                 _closeButton);

  private:
    Routine<> SetupRoutine() {
        // Started on its own so that the wait for it can be cut short. What stands in Statuses,
        // not how the routine ended, decides below.
        const RoutineHandle comparing = Start(CalcContentStatusesRoutine());
        co_await World::EndsInTime(comparing, World::OpeningSeconds);
        // Nobody is sold what may be a waste without being told.
        if (!_model->IsCompared()) {
            Events::NotifyNotLoaded();
            co_return CloseWindow();
        }
        Start(FollowBalance());
        co_await _viewContentIcon->SetupRoutine(_model->Content);

        const ItemValue currency = _model->Currency();
        _textName->SetText(_model->Name());
        _textDescription->SetText(_model->Record().Description);
        FillShowcase();
        const auto icon = UiItem::SmallIconPathOrSprite(currency.Category, currency.Id);
        UiItem::Setup(*_iconStatusBlockCost, icon);
        UiItem::Setup(*_iconStatusBlockHave, icon);
        _textStatusBlockCost->SetText(AmountText(_model->Price()));
        // Of what is sold out it would only say the same again.
        _stockBlock->SetActive(_model->Stock() > 0);
        ShowStock(*_model);
        _textUnavailable->SetText(_model->UnavailableText());
        _textUnavailable->Object().SetActive(!_textUnavailable->Text().empty());
        _storeButton->Object().SetActive(currency.Category == ItemCategory::RozizIvuvo);
        // Last, so that IsInitialized stays false while the icon loads, and for good where the
        // window closed early.
        _isInitialized = true;
    }

    Routine<> FollowBalance() {
        // Listens before it asks, so that a change of balance between the request and its answer
        // is not missed. Until one of them comes the window shows an empty balance.
        _currencies.Register();
        _currencies.Hear(&PlayerCurrencyBagMediator::NotifyCurrencyItemHandler,
                         Bind<&Self::OnReceiveCurrencyItemNotify>(this));
        ShowBalance({});
        const ItemValue currency = _model->Currency();
        if (auto held = co_await Ask(_currencies->RequestPlayerCurrencyItem, currency.Category, currency.Id))
            ShowBalance(held.Value());
    }

    Routine<> CalcContentStatusesRoutine() {
        // Lives for one pass. It keeps the bags it has fetched, so both calls share them, while
        // the pass after a purchase asks for them afresh and sees what was bought.
        ShopContentStatusCalculator calculator;
        _model->Statuses = co_await calculator.ShopContentStatuses(_model->Content);
        _model->Held = co_await calculator.HeldOf(_model->Content);
    }

    void FillShowcase() {
        _nodeShowcaseBlock->SetActive(_model->IsSet());
        _buttonDescription->Object().SetActive(!_model->IsSet());
        if (!_model->IsSet()) return;
        const std::vector<SetElement> elements = Shop::ConvertToSetElements(_model->Content);
        // Statuses and Held are made from the same element list in the same order, which lets one
        // index serve all three; at() throws where either is too short.
        for (size_t i = 0; i < elements.size(); ++i) {
            ShopShowcaseItem& item = *Instantiate(_sampleShowcaseContent, _scrollShowcase.Get());
            item.Setup(elements[i], _model->Statuses.at(i), _model->Held.at(i));
            item.card->OnClick += Bind<&Self::OnClickItemInShowcase>(this);
        }
    }

    void ShowStock(const ShopContentModel& model) {
        _textStatusBlockStock->Format(model.Stock(), model.Content.PaymentCountLimit);
    }

    void ShowBalance(OwnedAmount balance) {
        // Kept for the click on the disabled button, which has to tell a short balance from the
        // other reasons.
        _balance = balance;
        _textStatusBlockHave->SetText(AmountText(balance));
        _buttonPurchase->SetInteractable(_model->CanBuy(balance));
    }

    void OnReceiveCurrencyItemNotify(ItemCategory category, int32_t masterId, int64_t num, int64_t, int64_t) {
        if (_model->Currency() == ItemValue{category, masterId}) ShowBalance(num);
    }

    void OnClickItemDescription() {
        // FillShowcase hides this button for sets, so the list has the one element that
        // ConvertToSetElements makes of a single item.
        const SetElement item = Shop::ConvertToSetElements(_model->Content).front();
        // A relic is sold as an accessory: its card knows better.
        if (const auto face = RewardFace::Of(item.ItemCategory, item.ItemId, RewardFace::Asker::Card))
            OnClickItemInShowcase(ItemModel::Create(face->Category, item.ItemId, {}, RewardFace::Wearer()));
    }

    void OnClickItemInShowcase(const std::shared_ptr<ItemModel>& model) {
        // Set before the transition, because GetItemModel hands it out to whoever asks from there
        // on. A null model opens nothing.
        _forItemDescription = model;
        if (model) Transition(_toItemDescription);
    }

    // A declined dialog or an unanswered request leaves the window open, with nothing reported to
    // the opener. Any answer from the server, a refusal included, ends in closing with it.
    Routine<> OnClickPurchase() {
        if (!co_await Confirm()) co_return;
        const std::optional<ShopContentDescriptionResultValue> result = co_await PurchaseRoutine();
        if (!result) co_return;
        if (result->Code == ShopResultCode::Success) {
            // PurchaseRoutine returns Success only after the notice has filled _obtainedItemSet,
            // so there is a value to dereference.
            co_await OpenWindow(UniversalRewardEffectsOrder::WindowKey, this,
                                UniversalRewardEffectsOrder{*_obtainedItemSet});
        } else {
            co_await TellRefusal(result->Code);
        }
        CloseWindow("Close", *result);
    }

    Routine<bool> Confirm() {
        const ItemValue currency = _model->Currency();
        std::vector<FormatArgument> words{UiItem::ToName(currency.Category, std::max(currency.Id, 0)),
                                          _model->Price(), _textStatusBlockHave->Text()};
        const std::string waste = _model->WasteText();
        // The waste dialog takes one argument more, in front: waste, currency name, price and
        // balance, where the plain one starts with the currency name.
        if (!waste.empty()) words.insert(words.begin(), waste);
        // Any other way out of the dialog counts as a no.
        co_return BuyButtonId ==
            co_await Events::DialogEvent::ShowRichAsync(
                {.MasterDialogNotificationId = waste.empty() ? ConfirmDialogId : WasteDialogId,
                 .CommentFormatParameter = words,
                 .MasterButtonIds = {Events::CommonButton::Cancel, BuyButtonId},
                 .DefaultButton = Events::CommonButton::Cancel});
    }

    // None where there is nobody to ask. Silence ends with the touch block's patience, in the error scene.
    Routine<std::optional<ShopContentDescriptionResultValue>> PurchaseRoutine() {
        // Stands until the routine returns, so it also covers the wait for the notice and the
        // second comparison.
        const Waiting waiting;
        World::Receiver<World::PlayerCurrencyOperationMediator> paying;
        World::Receiver<World::ShopMediator> shop;
        // Registered and heard before the request goes out, as the notice may come ahead of the
        // answer.
        Register(paying, shop);
        // Items left from an earlier purchase would end the wait below at once.
        _obtainedItemSet.reset();
        shop.Hear(&World::ShopMediator::NotifyShopObtainedItem, Bind<&Self::OnNotifyShopObtainedItem>(this));
        const auto answer =
            co_await Ask(paying->RequestShopContentPurchase, _model->Content.MasterShopContentId,
                         _model->Content.ShopConsumedResource);
        if (!answer) co_return std::nullopt;
        const auto& [code, left, content] = *answer;
        // The fresh count is shown after a refusal too. A throwaway model does for that, since
        // ShowStock reads only the content, and the shared one stays as it was.
        ShowStock({content, {}});
        if (code == ShopResultCode::Success) {
            // The bags have what was bought only from then on.
            co_await Until([this] { return _obtainedItemSet.has_value(); });
            // Brings the model that the opener shares up to date. On a refusal it is left alone,
            // and the new content reaches the opener through the result.
            co_await CalcContentStatusesRoutine();
            _model->Content = content;
        }
        co_return ShopContentDescriptionResultValue{code, content};
    }

    void OnNotifyShopObtainedItem(const Types::ObtainedItemSet& obtained) { _obtainedItemSet = obtained; }

    UITransitionDestination _toItemDescription;
    Ref<TextElement> _textName, _textDescription, _textStatusBlockCost, _textStatusBlockHave,
        _textUnavailable;
    Ref<ShopContentIcon> _viewContentIcon;
    Ref<SceneObject> _nodeShowcaseBlock, _scrollShowcase, _stockBlock;
    Asset<ShopShowcaseItem> _sampleShowcaseContent;
    Ref<AssetImage> _iconStatusBlockCost, _iconStatusBlockHave;
    Ref<UITextReferenceBind> _textStatusBlockStock;
    Ref<UIButton> _buttonDescription, _buttonPurchase, _storeButton, _closeButton;

    // A member, unlike the receivers in PurchaseRoutine, because its notices have to be heard for
    // as long as the window is there.
    World::Receiver<PlayerCurrencyBagMediator> _currencies;
    ShopContentModelPtr _model;
    std::optional<Types::ObtainedItemSet> _obtainedItemSet;
    std::shared_ptr<ItemModel> _forItemDescription;
    OwnedAmount _balance;
    bool _isInitialized = false;
};
COMPONENT(ShopContentDescriptionMainState);

struct ShopContentDescriptionTransition
    : OrderTransition<&IShopContentDescriptionOrderGet::GetShopContentDescriptionOrder,
                      &ShopContentDescriptionMainState::SetShopContentDescriptionOrder> {};
COMPONENT(ShopContentDescriptionTransition);

}

}
