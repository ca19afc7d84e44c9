#include "features/items/lists/FoodListPage.h"

#include "ui/cards/UiCommonText.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

constexpr int32_t Owned = 10062002;

void FoodListPage::Prepare(FoodInformationListItem& item) {
    item.View().SetScrollRect(&Grid().ScrollRect());
    item.View().ActionOnSetup = [isKnown = _isKnown](FoodInformationCardView& card) {
        card.IsSilhouette = card.Model() && !isKnown(*card.Model());
    };
    // Beside a recipe a bare number could also be how many can be made.
    if (_orderFood.AsRecipe)
        item.View().AmountTextAction = [isKnown = _isKnown](TextElement& text,
                                                            const FoodInformationModel& model) {
            text.SetEnabled(model.Amount >= 0 && isKnown(model));
            text.SetText(UiCommonText::Format(Owned, model.Amount));
        };
    item.Drag().OnClickedItem += Bind<&FoodListPage::OnClickListCard>(this);
}

void FoodListPage::OnClickListCard(FoodInformationCardView& card) {
    PlayUISound("Tap");
    _orderFood.Subject = card.Model();
    Transition(_toWindow);
}

}
