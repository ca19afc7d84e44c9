#pragma once

#include "server/field/Unit.h"

namespace Server {

// In place of one of the same row.
void Enchant(Unit& unit, const Data::EnchantTable::Enchant& row, int64_t id, int64_t casterId,
             int64_t skillLevel = 1);

// What the passives of a hero, its weapon and the area give it at such a time.
std::vector<const Data::EnchantTable::Enchant*> GiftsOf(const Hero& hero, PassiveTiming timing,
                                                        int64_t weaponId);

// With what the passives give at the beginning of a fight, or with the drawing of that weapon's card.
void EnchantByPassives(Hero& hero, PassiveTiming timing, int64_t weaponId);

// Ends them all, and tells so: else their icons and effects would stay, also on the dead.
void EndEnchantments(Unit& unit);

void ShowEnchantments(const Unit& unit, Hero& to);

}
