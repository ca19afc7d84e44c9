/*
 * Compiles Gate::Make for the server's end of the social families.
 */
#include "network/tcp/SocialFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, SOCIAL_FAMILIES)

}
