#pragma once

#include "data/masterdata/Foods.h"
#include "data/masterdata/Weapons.h"
#include "network/records/Items.h"

namespace World {

// A food as a card of the battle panel.
struct ActivatableFood {
    ActivatableFood(const Types::Food& food, int64_t skillId, int32_t availableCount);

    static int32_t MaxAmount();
    // Within what may be held, and what may be used.
    void SetAmount(int32_t amount, int32_t availableAmount);

    int64_t FoodInstanceId;
    int32_t MasterFoodId;
    int64_t SkillId;
    // Never null: a row with nothing set stands in for one that is missing.
    const Data::FoodTable::Food* Food;
    const Data::SkillTable::Skill* Skill;
    int32_t Amount = 0;
    int32_t AvailableAmount = 0;
    int64_t ReusableTime = 0;  // on the server's clock
};

}
