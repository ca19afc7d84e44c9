/*
 * Prepares the cards of a food list page and, on a tap, stores the tapped food for GetFoodOrder
 * before the transition starts.
 */
#include "features/items/lists/FoodListPage.h"

#include "ui/framework/UISound.h"

namespace Tovanel::UI {

void FoodListPage::Prepare(FoodInformationListItem& item) {
    item.View().SetScrollRect(&Grid().ScrollRect());
    item.View().ActionOnSetup = [isKnown = _isKnown](FoodInformationCardView& card) {
        // A card without a model is no silhouette.
        card.IsSilhouette = card.Model() && !isKnown(*card.Model());
    };
    item.Drag().OnClickedItem += Bind<&FoodListPage::OnClickListCard>(this);
}

void FoodListPage::OnClickListCard(FoodInformationCardView& card) {
    PlayUISound("Tap");
    _orderFood.Subject = card.Model();
    Transition(_toWindow);
}

}
