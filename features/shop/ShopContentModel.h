#pragma once

#include "features/shop/ShopContentStatus.h"
#include "ui/cards/OwnedAmount.h"

namespace Tovanel::UI {

// A ware, and what would become of each thing in it. The list, its cell and the purchase window share it.
struct ShopContentModel {
    Types::ShopContent Content;
    std::vector<SetElementStatus> Statuses;
    // Of which another one would only let it grow.
    std::vector<bool> Held{};

    const Data::ShopContentTable::ContentRecord& Record() const;
    bool IsSet() const { return Record().ItemCategory == Types::ShopItemCategory::SetItem; }
    std::string Name() const;
    bool IsHeld() const { return !Held.empty() && !std::ranges::count(Held, false); }

    ItemValue Currency() const { return ItemValue::From(Content.ShopConsumedResource); }
    int64_t Price() const { return Content.ShopConsumedResource.Amount; }

    bool HasLimit() const { return Content.PaymentCountLimit > 0; }
    int64_t Stock() const { return std::max<int64_t>(0, Content.PaymentCountLimit - Content.PaymentCount); }
    bool IsSoldOut() const { return HasLimit() && Stock() == 0; }

    // False while it is not known whether it would be a waste.
    bool IsCompared() const { return !std::ranges::count(Statuses, SetElementStatus::None); }
    bool CanBuy(OwnedAmount balance) const;
    // Why it can't be bought at any price, if so.
    std::string UnavailableText() const;
    // What of it would be lost, if anything.
    std::string WasteText() const;
};

using ShopContentModelPtr = std::shared_ptr<ShopContentModel>;

// After a purchase the window has brought the model up to date.
struct ShopContentDescriptionOrder {
    static constexpr const char* WindowKey = "ShopContentDescriptionUI";
    ShopContentModelPtr ShopContentModel;
};
struct IShopContentDescriptionOrderGet {
    virtual ShopContentDescriptionOrder GetShopContentDescriptionOrder() = 0;
};

// What that window closes with, if the servers were asked.
struct ShopContentDescriptionResultValue {
    Types::ShopResultCode Code{};
    Types::ShopContent Content;
};

}
