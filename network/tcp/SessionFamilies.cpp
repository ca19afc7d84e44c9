/*
 * Gives each of the six session families its client-side Make function.
 */
#include "network/tcp/SessionFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, SESSION_FAMILIES)

}
