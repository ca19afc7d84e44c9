#pragma once

#include "features/shop/OfferScreen.h"
#include "network/records/Shops.h"

namespace Tovanel::UI {

namespace Shop {

inline Routine<> ClosingNoticeDialogRoutine() { return ShowOfferNotice(210010010); }
inline Routine<> ContentStopNoticeDialogRoutine() { return ShowOfferNotice(210010020); }
inline Routine<> ItemContentStopNoticeDialogRoutine() { return ShowOfferNotice(210010030); }

}

// What the pages of the shop screen share.
class ShopSharedValue final : public UIBehaviour {
  public:
    // The shops of the tab that is selected.
    std::vector<Types::Shop> w_nowShopList;
    std::optional<Types::Shop> w_selectShop;

    void InitializeShopList(std::vector<Types::Shop> shops) { w_nowShopList = std::move(shops); }
    // One that is not in the list changes nothing. Nothing uses it yet.
    void UpdateShopList(const Types::Shop& shop);
    void SelectShop(std::optional<Types::Shop> shop) { w_selectShop = std::move(shop); }

    FIELDS_AFTER(UIBehaviour);
};

}
