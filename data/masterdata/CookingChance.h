#pragma once

#include <algorithm>

#include "data/masterdata/Foods.h"

namespace Data {

// How often a dish succeeds that is cooked with this mastery, per mille.
inline int32_t CookingChance(const ExcelFoodRecipeTable::FoodRecipe& recipe, int64_t masteryLevel) {
    return int32_t(
        std::min<int64_t>(recipe.BaseSuccessRate + recipe.SuccessRateCorrectionValue * masteryLevel,
                          recipe.SuccessRateUpperLimit));
}

}
