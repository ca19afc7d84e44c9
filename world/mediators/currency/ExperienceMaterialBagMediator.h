/*
 * Declares how the materials that give weapons experience are listed, consumed and announced when
 * the player obtains some.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "world/mediators/Mediator.h"

namespace World {

using ExperienceMaterialBagResponse = Delegate<void(const std::vector<Types::ExperienceMaterial>& materials)>;
// The material is the stack that is left.
using SuccessConsumeExperienceMaterialResponse = Delegate<void(
    const std::vector<Types::ObtainedWeapon>& weapons, const Types::ExperienceMaterial& consumedMaterial)>;
using ExperienceConsumeFailedResponse = Failed<Types::WeaponExperienceMaterialConsumeResultCode>;

// Materials that level weapons, on the servers.
struct ExperienceMaterialBagMediator : NetworkMediator {
    // Carries the material as it stands after the gain, so a listener should replace what it holds
    // and not add to it.
    Event<const Types::ExperienceMaterial&> NotifyObtainExperienceMaterial;
    Query<void(ExperienceMaterialBagResponse, FailedResponse)> RequestExperienceMaterialBag;
    // The expected experience and level go to the server with the request and are not compared
    // with anything on this side.
    Request<void(int32_t masterWeaponId, int64_t expectExperience, int32_t expectLevel,
                 int32_t masterExperienceMaterialId, int32_t consumeAmount,
                 SuccessConsumeExperienceMaterialResponse, ExperienceConsumeFailedResponse)>
        RequestConsumeExperienceMaterial;
};

}
