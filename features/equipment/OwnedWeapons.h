#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"

// From the servers' records of weapons to the objects that bag and decks share. A weapon that master data
// lacks is logged, and gives null.
namespace World {

const WeaponInfo::Row* FindWeaponRow(const Types::Weapon& weapon);

// Adds it to the bag, or brings the bag's up to date.
std::shared_ptr<WeaponInfo> StoreWeapon(IWeaponBagComponent& bag, const Types::Weapon& weapon);

// The weapons of a deck or a favourite deck, in so many slots: those that it has no weapon for stay empty.
// None where master data lacks one of them.
std::optional<WeaponDeckInfo> StoreDeck(IWeaponBagComponent& bag, const Types::Deck& deck, int64_t leadSlots,
                                        int64_t subSlots);

}
