#pragma once

#include "features/shop/OfferBanner.h"
#include "network/records/Gachas.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/cards/OwnedAmount.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The banner of a gacha.
class GachaListItemView final : public OfferBanner {
  public:
    Delegate<void(const Types::Gacha&)> OnClickHandler;

    void Setup(const Types::Gacha& gacha);

    FIELDS_AFTER(OfferBanner);

  private:
    void OnClick() override { OnClickHandler(Types::Gacha(_model)); }

    Types::Gacha _model;
};

// One prize that a gacha puts forward.
class GachaPickupView final : public ShowHideUIAnimation {
  public:
    void SetInformation(const Types::GachaPickup& pickup);

    FIELDS_AFTER(ShowHideUIAnimation, _image, _textName, _textMessage);

  private:
    Ref<AssetRawImage> _image;
    Ref<TextElement> _textName, _textMessage;
};

// Shows the pickups one at a time, round and round, by a swipe or by its arrows.
class GachaPickupsController final : public Component, public TakesPointerDown, public TakesPointerUp {
  public:
    // Without any it hides.
    void Initialize(std::vector<Types::GachaPickup> pickups);
    void OnTapNextButton() { Turn(false); }
    void OnTapPreviousButton() { Turn(true); }

    static float CentimeterToPixel(float cm);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    // A swipe goes so many centimetres at least, in so many seconds at most.
    float receptionDistance = 10, receptionTime = 0.5f;
    FIELDS(_pickupHolder, _pickupTemplate, _arrows, receptionDistance, receptionTime);
    CALLS(OnTapNextButton, OnTapPreviousButton);

  private:
    void Turn(bool fromLeft);
    void ShowCurrent();

    Ref<SceneObject> _pickupHolder, _arrows;
    Asset<GachaPickupView> _pickupTemplate;

    Ref<GachaPickupView> _currentBanner, _oldBanner;
    std::vector<Types::GachaPickup> _pickups;
    size_t _currentPickup = 0;
    double _pressedTime = 0;
    int64_t _touchId = 0;
};

// Something that comes with every draw.
class ExtraPrizeView final : public Component {
  public:
    void Setup(const Types::DistributableObject& src, bool isOmake);

    FIELDS(_textName, _imageBalloon, _spriteBalloonOmake, _spriteBalloonGuildCoin);

  private:
    Ref<TextElement> _textName;
    Ref<Image> _imageBalloon;
    Asset<Sprite> _spriteBalloonOmake, _spriteBalloonGuildCoin;
};

// The pictures of the currencies that a draw can be paid with.
struct GachaResource : DataAsset {
    struct GachaCurrency {
        Types::GachaConsumedItemCategory Category{};
        int32_t Id = 0;
        Asset<Sprite> ButtonOrnament;
        FIELDS(Category, Id, ButtonOrnament);
    };

    std::vector<GachaCurrency> GachaCurrencies;
    FIELDS(GachaCurrencies);

    // An empty one where there is none.
    GachaCurrency CurrencyOf(const Types::GachaPayment& payment) const;
};

// One way to pay for a draw. It can be pressed unless the player is known to have too little.
class GachaCostButton final : public Component {
  public:
    Delegate<void(const Types::GachaPayment&)> OnClickAction;

    // A currency without its picture has no button.
    void Setup(const Types::GachaPayment& model, const GachaResource::GachaCurrency& resource);
    // That of another currency changes nothing.
    void TrySetHaveCurrency(Types::ItemCategory category, int32_t masterId, int64_t amount);

    bool IsEnoughHaveCurrency() const {
        return _model && !_amountHaveCurrency.IsShortOf(_model->GachaConsumedItemAmount);
    }
    bool HasRemainCount() const { return _model && _model->RemainCount.value_or(1) > 0; }

    void OnCreated() override;

    FIELDS(_button, _textCost, _saleMark, _imageOrnament, _textRemainStd, _textRemainSale, _iconHaveMoney,
           _valueHaveMoney, _textAppendixGuildCoin);

  private:
    void ShowHaveCurrency(OwnedAmount amount);

    Ref<UIButton> _button;
    Ref<TextElement> _textCost;
    Ref<SceneObject> _saleMark;
    Ref<Image> _imageOrnament;
    Ref<AssetImage> _iconHaveMoney;
    // Each stands in a row of its own, which is hidden with it.
    Ref<TextElement> _textRemainStd, _textRemainSale;
    Ref<UITextReferenceBind> _valueHaveMoney, _textAppendixGuildCoin;

    std::optional<Types::GachaPayment> _model;
    OwnedAmount _amountHaveCurrency;
};

}
