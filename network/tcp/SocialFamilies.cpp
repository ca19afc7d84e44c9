/*
 * Gives each of the five social families its client-side Make function.
 */
#include "network/tcp/SocialFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, SOCIAL_FAMILIES)

}
