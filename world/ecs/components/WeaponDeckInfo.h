#pragma once

#include <memory>
#include <vector>

#include "network/records/Characters.h"
#include "world/ecs/components/WeaponInfo.h"

namespace World {

// An entry a slot, null where it is empty.
using WeaponSlots = std::vector<std::shared_ptr<WeaponInfo>>;

// The deck of a job.
struct WeaponDeckInfo {
    int64_t DeckId = 0;
    WeaponSlots LeadWeapons;
    std::shared_ptr<WeaponInfo> MainWeapon;
    int32_t MasterJobId = 0;
    WeaponSlots SubWeapons;

    // Without the empty slots.
    Types::Deck ToGmclDeck() const;
};

}
