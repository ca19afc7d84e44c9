#pragma once

#include "features/rewards/RewardCardView.h"
#include "features/shop/OfferBanner.h"
#include "features/shop/ShopContentModel.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The banner of a shop.
class ShopListItemView final : public OfferBanner {
  public:
    Delegate<void(const Types::Shop&)> OnClickHandler;

    void Setup(const Types::Shop& shop);

    FIELDS_AFTER(OfferBanner);

  private:
    void OnClick() override { OnClickHandler(Types::Shop(_model)); }

    Types::Shop _model;
};

// What a shop says of itself; hidden where that is nothing.
class ShopDescriptionView final : public Component {
  public:
    Ref<TextElement> text;
    FIELDS(text);

    void Setup(const Types::Shop& shop);
};

// The picture of a ware: its own, or else the card of the first thing in it.
class ShopContentIcon final : public Component {
  public:
    Routine<> SetupRoutine(Types::ShopContent model);

    FIELDS(_viewOne, _viewSet, _setFrame, _fadeGroup, _textAmount);

  private:
    Ref<RewardCardView> _viewOne;
    Ref<AssetImage> _viewSet;
    Ref<SceneObject> _setFrame;
    Ref<CanvasGroup> _fadeGroup;
    Ref<TextElement> _textAmount;
};

// A ware on its shelf. One that can't be bought says why, and can still be looked at.
class ShopContentListItemView final : public Component {
  public:
    Delegate<void(ShopContentModelPtr)> OnClickHandler;

    void Setup(ShopContentModelPtr src, OwnedAmount haveCurrencyItem);

    void OnCreated() override;

    FIELDS(_button, _viewOneCard, _textName, _viewCostIcon, _textCostValue, _held, _stock, _textStockStatus,
           _overlay, _textDisable, _colorCostGood, _colorCostBad);

  private:
    Ref<UIButton> _button;
    Ref<ShopContentIcon> _viewOneCard;
    Ref<TextElement> _textName, _textDisable;
    Ref<AssetImage> _viewCostIcon;
    Ref<UITextReferenceBind> _textCostValue, _textStockStatus;
    Ref<SceneObject> _held, _stock, _overlay;
    Color _colorCostGood{0, 0, 0, 1}, _colorCostBad{1, 0, 0, 1};

    ShopContentModelPtr _model;
    RoutineSlot _icon;
};

// The shelves of a shop, as many as there are tabs for. With a single one there is no bar.
class ShopContentTabs final : public Component {
  public:
    Delegate<void(int32_t groupId)> OnSelectGroupAction;

    // The first is selected.
    void Setup(const std::vector<int32_t>& groupIds);
    // -1 for none.
    int32_t GetGroupId(int32_t index) const;

    void OnCreated() override;

    FIELDS(_radioGroup, _radioButtons);

  private:
    void OnSelect(RadioButton&, int32_t index) { OnSelectGroupAction(GetGroupId(index)); }

    Ref<RadioGroup> _radioGroup;
    std::vector<Ref<RadioButton>> _radioButtons;

    std::vector<Data::ShopContentTable::ContentGroup> _groups;
};

}
