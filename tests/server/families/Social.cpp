/*
 * Instantiates Make for each family of the social table.
 */
#include "network/tcp/SocialFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, SOCIAL_FAMILIES)

}
