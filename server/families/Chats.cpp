/*
 * Compiles Gate::Make for the server's end of the chat families.
 */
#include "network/tcp/ChatsFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, CHATS_FAMILIES)

}
