/*
 * Compiles Gate::Make for the server's end of the battle families.
 */
#include "network/tcp/BattleFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, BATTLE_FAMILIES)

}
