/*
 * Tells of food gained or eaten by a unit. Both records give the amount and the food; eating also
 * carries AvailableAmount beside the amount eaten.
 */
#pragma once

#include "world/ecs/core/Sequencer.h"

namespace World {

struct FoodOperationCondition {
    enum Value { ConsumeFood = 0, ObtainFood = 1 };
};

struct FoodObtainInfo {
    int32_t Amount = 0;
    int32_t MasterFoodId = 0;
    int64_t UnitId = 0;
};

struct FoodConsumeInfo {
    int32_t Amount = 0;
    int32_t AvailableAmount = 0;
    int32_t MasterFoodId = 0;
    int64_t UnitId = 0;
};

// A food has been obtained or eaten.
class FoodOperationSequencer final : public Sequencer {
    void Setup() override;
};

}
