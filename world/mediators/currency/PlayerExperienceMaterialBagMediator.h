#pragma once

#include <cstdint>
#include <vector>

#include "world/mediators/Mediator.h"
#include "world/mediators/currency/ExperienceMaterialBagMediator.h"

namespace World {

// What a weapon will be after so many pieces of a material.
struct PredictConsumeExperienceResult {
    int32_t ConsumedAmount = 0;
    int32_t Level = 0;
    int64_t Experience = 0;  // within that level
    int64_t RequiredExperience = 0;
    bool IsMaxLevel = false;
    bool operator==(const PredictConsumeExperienceResult&) const = default;
};

// An entry for each amount that can be fed, from 0 on.
using PredictConsumeExperienceMaterialResult =
    Delegate<void(const std::vector<PredictConsumeExperienceResult>& results)>;

// Levelling weapons, for the menus.
struct PlayerExperienceMaterialBagMediator : UIMediator {
    Query<void(ExperienceMaterialBagResponse, FailedResponse)> RequestExperienceMaterialBag;
    // Reads the bags as they are: ask for the materials first.
    Query<void(int32_t masterWeaponId, int32_t masterExperienceMaterialId,
               PredictConsumeExperienceMaterialResult, LogicFailedResponse)>
        RequestPredictConsumeExperienceMaterialResult;
    Request<void(int32_t masterWeaponId, int32_t masterExperienceMaterialId,
                 const PredictConsumeExperienceResult&, SuccessConsumeExperienceMaterialResponse,
                 ExperienceConsumeFailedResponse)>
        RequestPlayerConsumeExperienceMaterial;
};

}
