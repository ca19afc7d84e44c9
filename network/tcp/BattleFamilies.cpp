/*
 * Applies COMPILE_FAMILY to each family named in BATTLE_FAMILIES.
 */
#include "network/tcp/BattleFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, BATTLE_FAMILIES)

}
