/*
 * Joins a held food with its master rows and keeps its counts within their limits.
 */
#include "world/ecs/components/ActivatableFood.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"

namespace World {

// Food is found by MasterFoodId and Skill through Food, so these members must stay declared in
// this order.
ActivatableFood::ActivatableFood(const Types::Food& food, int64_t skillId, int32_t availableCount)
    : FoodInstanceId(food.Id),
      MasterFoodId(int32_t(food.MasterFoodId)),
      SkillId(skillId),
      Food(&Data::Master().ExcelFoodTable->FindOrDefault(MasterFoodId)),
      Skill(&Data::Master().SkillTable->FindOrDefault(Food->SkillId)) {
    SetAmount(int32_t(food.Amount), availableCount);
}

int32_t ActivatableFood::MaxAmount() {
    return Data::Master().CommonParametersTable->GetInt("FOOD_AMOUNT_MAX");
}

void ActivatableFood::SetAmount(int32_t amount, int32_t availableAmount) {
    Amount = std::max(0, std::min(amount, MaxAmount()));
    // A row with a count below 1 sets no limit of its own; with a count of 3, an available 5
    // becomes 3.
    AvailableAmount =
        Food->AvailableCount < 1 ? Amount : std::clamp(availableAmount, 0, Food->AvailableCount);
}

}
