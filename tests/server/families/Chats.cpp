/*
 * Instantiates Make for each family of the chats table.
 */
#include "network/tcp/ChatsFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, CHATS_FAMILIES)

}
