/*
 * Instantiates Make for each family of the characters table.
 */
#include "network/tcp/CharactersFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, CHARACTERS_FAMILIES)

}
