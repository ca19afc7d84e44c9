#pragma once

#include "features/items/lists/FoodLists.h"

namespace Tovanel::UI::CookingRules {

// One for each slot of the recipe that is used, with what it requires and what the player has.
Listed<FoodInformationModel> MaterialsOf(const FoodInformationModel::RecipeRow* recipe,
                                         const FoodLists::Materials& bag);
// How often they are enough.
int32_t CalcCreatableAmount(const Listed<FoodInformationModel>& materials);

// What the slider offers. Without materials it stands at 1, so that the cards show what is lacking.
struct AmountRange {
    int32_t Min = 0, Max = 0;
    bool CanCook = false;
    bool operator==(const AmountRange&) const = default;
};
AmountRange RangeOf(int32_t creatable, int32_t owned, int32_t maxAmount);

}
