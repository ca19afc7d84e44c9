/*
 * Fills the banners, prize pictures and pay buttons of a gacha from its records. The pickups
 * controller goes round its prizes with two banners that swap roles. A cost button is set up with
 * a payment and the picture of its currency, and learns later through TrySetHaveCurrency how much
 * the player owns. Each change of that amount goes through ShowHaveCurrency, which decides whether
 * the button can be pressed; a press on a disabled one tells why.
 */
#include "features/shop/gacha/GachaViews.h"

#include <filesystem>

#include "data/events/Notices.h"
#include "features/shop/gacha/Gacha.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Template.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/helpers/UIFlickOperation.h"

namespace Tovanel::UI {

using Types::ItemCategory;

COMPONENT(GachaListItemView);
COMPONENT(GachaPickupView);
COMPONENT(GachaPickupsController);
COMPONENT(ExtraPrizeView);
COMPONENT(GachaCostButton);
DATA_ASSET(GachaResource);

namespace {

enum TextId : int32_t { NameAndAmount = 10147010, DrawsLeft = 10148020, Cost = 10148030, Free = 10148031 };

constexpr int32_t NoDrawsLeftNotice = 150000000;

void ShowRowOf(const Component& label, bool isShown) { Need(label.Object().Parent()).SetActive(isShown); }

}

void GachaListItemView::Setup(const Types::Gacha& gacha) {
    _model = gacha;
    Show(gacha.GachaName, Gacha::PictureFolder + gacha.Banner, gacha.EventSchedule, gacha.ContentStop);
}

void GachaPickupView::SetInformation(const Types::GachaPickup& pickup) {
    // Folder and extension of Detail are dropped: a/prize.jpg becomes prize.png in PictureFolder.
    _image->Setup(Gacha::PictureFolder + std::filesystem::path(pickup.Detail).stem().string() + ".png", true);
    _textName->SetText(UiItem::ToName(ItemCategory(pickup.ItemCategory), pickup.MasterItemId));
    _textMessage->SetText(pickup.Message);
}

void GachaPickupsController::Initialize(std::vector<Types::GachaPickup> pickups) {
    _pickups = std::move(pickups);
    _currentPickup = 0;
    Object().SetActive(!_pickups.empty());
    _arrows->SetActive(_pickups.size() > 1);
    if (!_pickups.empty()) ShowCurrent();
}

void GachaPickupsController::ShowCurrent() {
    // A banner is made only when its slot is empty: one for the first prize, the second at the
    // first turn. After that the two are reused.
    if (!_currentBanner) _currentBanner = Instantiate(_pickupTemplate, _pickupHolder.Get());
    _currentBanner->SetInformation(_pickups[_currentPickup]);
    _currentBanner->Object().MoveToLast();
}

void GachaPickupsController::Turn(bool fromLeft) {
    if (_pickups.empty()) return;
    // Of four pickups at 0, going back gives (0 + 3) % 4 = 3. Adding size - 1 avoids taking 1 from
    // an unsigned 0.
    _currentPickup = (_currentPickup + (fromLeft ? _pickups.size() - 1 : 1)) % _pickups.size();
    // The swap comes before ShowCurrent, so that the leaving banner keeps its prize while the
    // other one is filled.
    std::swap(_currentBanner, _oldBanner);
    ShowCurrent();
    _oldBanner->GiveWayTo(*_currentBanner, fromLeft);
}

float GachaPickupsController::CentimeterToPixel(float cm) { return UIFlickOperation::CentimeterToPixel(cm); }

void GachaPickupsController::OnPointerDown(PointerEvent& event) {
    // The latest finger down counts; the release of an earlier one is then ignored.
    _touchId = event.Id;
    _pressedTime = Clock::RealTime();
}

void GachaPickupsController::OnPointerUp(PointerEvent& event) {
    if (event.Id != _touchId || Clock::RealTime() - _pressedTime > receptionTime) return;
    const float way = event.Position.x - event.PressPosition.x;
    if (std::abs(way) >= CentimeterToPixel(receptionDistance)) Turn(way > 0);
}

void ExtraPrizeView::Setup(const Types::DistributableObject& src, bool isOmake) {
    _textName->SetText(UiCommunicationText::Format(NameAndAmount, UiItem::ToName(src), src.Amount));
    // isOmake goes before the guild coin; any other prize gets no balloon, and the image is
    // hidden.
    const Asset<Sprite> balloon = isOmake                                   ? _spriteBalloonOmake
                                  : src.Category == ItemCategory::GuildCoin ? _spriteBalloonGuildCoin
                                                                            : Asset<Sprite>();
    _imageBalloon->SetSprite(balloon.Shared());
    _imageBalloon->Object().SetActive(bool(balloon));
}

GachaResource::GachaCurrency GachaResource::CurrencyOf(const Types::GachaPayment& payment) const {
    for (const GachaCurrency& currency : GachaCurrencies) {
        // A payment without an id is matched as 0, so the entry for such a currency must have Id
        // 0. The first match wins.
        if (currency.Category == payment.GachaConsumedItemCategory &&
            currency.Id == payment.GachaConsumedItemMasterId.value_or(0))
            return currency;
    }
    return {};
}

void GachaCostButton::OnCreated() {
    Wire(_button, WhileAlive(*this, [this] {
             if (_model) OnClickAction(Types::GachaPayment(*_model));
         }));
    _button->OnDisableButtonClick += WhileAlive(*this, [this] {
        if (!_model) return;
        // Checked before the currency, so with neither draws nor money left the notice is about
        // the draws.
        if (!HasRemainCount()) return Events::SimpleNotificationEvent::Post(NoDrawsLeftNotice);
        if (IsEnoughHaveCurrency()) return;
        const ItemValue currency = Gacha::ItemValue(*_model);
        Events::NotifyShortOf(UiItem::ToName(currency.Category, currency.Id));
    });
}

void GachaCostButton::Setup(const Types::GachaPayment& model, const GachaResource::GachaCurrency& resource) {
    // Set before ShowHaveCurrency, whose two tests read it. The empty amount given there forgets
    // what was known of the former currency.
    _model = model;
    Object().SetActive(bool(resource.ButtonOrnament));
    ShowHaveCurrency({});

    const int64_t cost = model.GachaConsumedItemAmount;
    const bool isOnSale = model.GachaCostType == Types::GachaCostType::OnSale;
    _textCost->SetText(UiCommunicationText::Format(cost > 0 ? Cost : Free, cost));
    _imageOrnament->SetSprite(resource.ButtonOrnament.Shared());
    _saleMark->SetActive(isOnSale);

    const ItemValue currency = Gacha::ItemValue(model);
    ShowRowOf(*_valueHaveMoney, currency.Category == ItemCategory::Ticket);
    _iconHaveMoney->Setup(UiItem::SmallIconPath(currency.Category, currency.Id));

    ShowRowOf(*_textAppendixGuildCoin, model.ObtainedGuildCoin.value_or(0) > 0);
    _textAppendixGuildCoin->Format(model.ObtainedGuildCoin.value_or(0));

    // Only a missing count hides both rows; a count of 0 is shown, and HasRemainCount then keeps
    // the button disabled. A missing count is taken as 1 there, so it sets no limit.
    ShowRowOf(*_textRemainStd, model.RemainCount && !isOnSale);
    ShowRowOf(*_textRemainSale, model.RemainCount && isOnSale);
    (isOnSale ? _textRemainSale : _textRemainStd)
        ->SetText(UiCommunicationText::Format(DrawsLeft, model.RemainCount.value_or(0)));
}

void GachaCostButton::TrySetHaveCurrency(ItemCategory category, int32_t masterId, int64_t amount) {
    // Does nothing before Setup, and Setup forgets the amount, so it has to be told again after
    // each Setup.
    if (_model && Gacha::ItemValue(*_model) == ItemValue{category, masterId}) ShowHaveCurrency(amount);
}

void GachaCostButton::ShowHaveCurrency(OwnedAmount amount) {
    _amountHaveCurrency = amount;
    _valueHaveMoney->Format(amount);
    _button->SetInteractable(IsEnoughHaveCurrency() && HasRemainCount());
}

}
