/*
 * Resolves weapon records against master data and stores them in the bag, singly or a deck at a
 * time. A deck passes its main, lead and sub lists through one slot-filling helper, and the first
 * weapon without a master row ends the work with no deck. Weapons stored before that point are not
 * taken out again.
 */
#include "features/equipment/OwnedWeapons.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace World {

namespace {

// Far more than any job has.
constexpr int64_t MostSlots = 1000;

bool StoreInSlots(IWeaponBagComponent& bag, const std::vector<Types::Weapon>& weapons, int64_t count,
                  WeaponSlots& slots) {
    // Checked before the resize, where a negative count would become a huge size.
    if (count < 0 || count > MostSlots) {
        Log::Error(Format("A deck can't have {0} slots", count));
        return false;
    }
    slots.resize(size_t(count));
    // Records beyond the slots are not stored: with 2 slots and 3 weapons, the third never reaches
    // the bag.
    for (size_t i = 0; i < std::min(slots.size(), weapons.size()); ++i) {
        slots[i] = StoreWeapon(bag, weapons[i]);
        if (!slots[i]) return false;
    }
    return true;
}

}

const WeaponInfo::Row* FindWeaponRow(const Types::Weapon& weapon) {
    const auto* row = Data::Master().WeaponTable->Find(int32_t(weapon.MasterWeaponId));
    if (!row)
        Log::Error(Format("Error : Don't Found weapon from masterWeaponId<{0}>", weapon.MasterWeaponId));
    return row;
}

std::shared_ptr<WeaponInfo> StoreWeapon(IWeaponBagComponent& bag, const Types::Weapon& weapon) {
    const auto* row = FindWeaponRow(weapon);
    return row ? bag.AddOrUpdateWeapon(*row, weapon) : nullptr;
}

std::optional<WeaponDeckInfo> StoreDeck(IWeaponBagComponent& bag, const Types::Deck& deck, int64_t leadSlots,
                                        int64_t subSlots) {
    WeaponDeckInfo info{.DeckId = deck.DeckId, .MasterJobId = int32_t(deck.MasterJobId)};
    WeaponSlots main;
    // Main gets exactly one slot, so front() below is valid; an empty main list leaves it null and
    // the deck still whole.
    const bool isWhole = StoreInSlots(bag, deck.MainWeapons, 1, main) &&
                         StoreInSlots(bag, deck.LeadWeapons, leadSlots, info.LeadWeapons) &&
                         StoreInSlots(bag, deck.SubWeapons, subSlots, info.SubWeapons);
    if (!isWhole) return std::nullopt;
    info.MainWeapon = main.front();
    return info;
}

}
