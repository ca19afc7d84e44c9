/*
 * Compiles Gate::Make for the server's end of the character families.
 */
#include "network/tcp/CharactersFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, CHARACTERS_FAMILIES)

}
