/*
 * Makes the families that CHATS_FAMILIES lists, from the tables in its header.
 */
#include "network/tcp/ChatsFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, CHATS_FAMILIES)

}
