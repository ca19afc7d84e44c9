/*
 * Compiles Gate::Make for the server's end of the field families.
 */
#include "network/tcp/FieldFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, FIELD_FAMILIES)

}
