/*
 * Instantiates Make for each family of the session table.
 */
#include "network/tcp/SessionFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, SESSION_FAMILIES)

}
