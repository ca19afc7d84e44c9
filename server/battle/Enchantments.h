#pragma once

#include "server/field/Unit.h"

namespace Server {

// In place of one of the same row.
void Enchant(Unit& unit, const Data::EnchantTable::Enchant& row, int64_t id, int64_t casterId);

// Only being told so takes an enchantment's icon and effect away, also from the dead.
void EndEnchantments(Unit& unit);

void ShowEnchantments(const Unit& unit, Hero& to);

}
