/*
 * Instantiates Make for each family of the field table.
 */
#include "network/tcp/FieldFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, FIELD_FAMILIES)

}
