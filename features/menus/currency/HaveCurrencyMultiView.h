#pragma once

#include "features/menus/currency/CurrencyHeader.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/windows/OtherItemOrder.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// One currency and its amount. A tap leads to the store for the bought one, and to a description for any
// other.
class HaveCurrencyItemView final : public Component, public IOtherItemOrderGet {
  public:
    Types::PurchaseRoute PurchaseWindowFrom{};

    void Setup(const ItemValue& item, OwnedAmount amount);
    const ItemValue& Item() const { return _item; }

    OtherItemOrder GetOtherItemOrder() override;

    void OnCreated() override;

    FIELDS(_imageIcon, _text, _button, _storeMark);

  private:
    void OnClick();

    Ref<AssetImage> _imageIcon;
    Ref<UITextReference> _text;
    Ref<UIButton> _button;
    Ref<SceneObject> _storeMark;

    ItemValue _item;
    OwnedAmount _itemAmount;
};

// Any currencies, a few at a time, on pages that fade into each other: the template ui/menus/CurrencyPages.
class HaveCurrencyMultiView final : public CurrencyHeader {
  public:
    // For sorting: the bought currency, guild coins, then the others by their ids.
    static bool ComesBefore(const ItemValue& x, const ItemValue& y);

    // As many as it has slots for.
    void Setup(const std::vector<ItemValue>& values);

    void OnCreated() override;
    void OnEnabled() override { Initialize(); }

    FIELDS_AFTER(CurrencyHeader, AS(_haveCurrencyItems, "slots"), _nodes, _group, _easeInType, _easeInTime,
                 _easeOutType, _easeOutTime);

  private:
    void ApplyValue(Types::ItemCategory category, int32_t masterId, OwnedAmount amount) override;
    void FlipItemSet(size_t page);

    std::vector<Ref<HaveCurrencyItemView>> _haveCurrencyItems;
    // The places of one page.
    std::vector<Ref<Rectangle>> _nodes;
    Ref<CanvasGroup> _group;
    Ease _easeInType = Ease::OutQuad, _easeOutType = Ease::InQuad;
    float _easeInTime = 0.2f, _easeOutTime = 0.2f;

    size_t _slotsInUse = 0, _page = 0;
    Sequence _sequence;
};

}
