/*
 * Turns a deck of shared weapons back into the record form used by the network, copying each
 * weapon's current status.
 */
#include "world/ecs/components/WeaponDeckInfo.h"

namespace World {

namespace {

std::vector<Types::Weapon> RecordsOf(const WeaponSlots& slots) {
    std::vector<Types::Weapon> records;
    for (const auto& weapon : slots) {
        if (weapon) records.push_back(weapon->ToGmclWeapon());
    }
    return records;
}

}

Types::Deck WeaponDeckInfo::ToGmclDeck() const {
    return {.DeckId = DeckId,
            .MasterJobId = MasterJobId,
            .MainWeapons = RecordsOf({MainWeapon}),
            .LeadWeapons = RecordsOf(LeadWeapons),
            .SubWeapons = RecordsOf(SubWeapons)};
}

}
