/*
 * Gives each of the five field families its client-side Make function.
 */
#include "network/tcp/FieldFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, FIELD_FAMILIES)

}
