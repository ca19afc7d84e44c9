#pragma once

#include <cstdint>
#include <vector>

#include "data/masterdata/Growth.h"
#include "world/mediators/currency/PlayerExperienceMaterialBagMediator.h"

namespace World {

// What a weapon will be after 0, 1, 2, … pieces of a material, until they run out or it is at its last level.
// As on the server, each raises it by one level at most, and what it holds to spare does so before the first.
// Empty where there is material and nothing left to gain.
std::vector<PredictConsumeExperienceResult> PredictGrowth(
    const std::vector<Data::ItemGrowthParameter>& levels, int32_t level, int64_t experience,
    int64_t experiencePerPiece, int64_t pieces);

}
