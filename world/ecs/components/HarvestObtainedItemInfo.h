/*
 * Ties the food materials obtained by harvesting to the unit id of a character.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "data/events/GameEvents.h"

namespace World {

using Tovanel::Events::HarvestObtainedFoodMaterialInfo;

struct HarvestObtainedItemInfo {
    int64_t CharacterUnitId = 0;
    std::vector<HarvestObtainedFoodMaterialInfo> FoodMaterialInfos;
};

}
