#pragma once

#include <cstdint>

#include "network/records/Items.h"

namespace Tovanel::UI {

// An item that a screen hands to the window that describes it.
class ItemModel {
  public:
    explicit ItemModel(Types::ItemCategory itemCategory) : _itemCategory(itemCategory) {}
    virtual ~ItemModel() = default;

    Types::ItemCategory ItemCategory() const { return _itemCategory; }

  private:
    Types::ItemCategory _itemCategory;
};

// What has no card of its own: experience, a slot of the deck, guild coins, tickets, experience materials.
class OtherItemModel final : public ItemModel {
  public:
    OtherItemModel(Types::ItemCategory itemCategory, int32_t masterId, int64_t amount, bool isViewAmoutText)
        : ItemModel(itemCategory), MasterId(masterId), Amount(amount), IsViewAmoutText(isViewAmoutText) {}

    int32_t MasterId;
    int64_t Amount;
    // Whether the window shows the amount.
    bool IsViewAmoutText;
};

}
