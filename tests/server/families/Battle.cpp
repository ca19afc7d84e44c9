/*
 * Instantiates Make for each family of the battle table.
 */
#include "network/tcp/BattleFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, BATTLE_FAMILIES)

}
