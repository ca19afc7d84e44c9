/*
 * Instantiates Make for each family of the economy table.
 */
#include "network/tcp/EconomyFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, ECONOMY_FAMILIES)

}
