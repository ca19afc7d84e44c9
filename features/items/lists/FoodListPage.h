#pragma once

#include "features/items/lists/FoodInformationListItem.h"
#include "features/items/lists/FoodLists.h"
#include "features/items/lists/ListPage.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

// A page of recipes or materials, on which a tap opens a window about one of them.
class FoodListPage : public ListPage<FoodInformationModel, FoodInformationListItem>, public IFoodOrderGet {
  public:
    FoodOrder GetFoodOrder() final { return _orderFood; }

    FIELDS_AFTER(ListPageBase, _toWindow);

  protected:
    // What `isKnown` refuses is shown as a silhouette.
    FoodListPage(FoodOrder order, bool (*isKnown)(const FoodInformationModel&))
        : _orderFood(std::move(order)), _isKnown(isKnown) {}

  private:
    void Prepare(FoodInformationListItem& item) final;
    void OnClickListCard(FoodInformationCardView& card);

    UITransitionDestination _toWindow;
    FoodOrder _orderFood;
    bool (*_isKnown)(const FoodInformationModel&);
};

}
