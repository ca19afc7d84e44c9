/*
 * Compiles Gate::Make for the server's end of the economy families.
 */
#include "network/tcp/EconomyFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, ECONOMY_FAMILIES)

}
