/*
 * Compiles Gate::Make for the server's end of the session families.
 */
#include "network/tcp/SessionFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, SESSION_FAMILIES)

}
