/*
 * Makes the families that ECONOMY_FAMILIES lists, from the tables in its header.
 */
#include "network/tcp/EconomyFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, ECONOMY_FAMILIES)

}
