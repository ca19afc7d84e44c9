/*
 * Applies COMPILE_FAMILY to each family named in CHARACTERS_FAMILIES.
 */
#include "network/tcp/CharactersFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, CHARACTERS_FAMILIES)

}
