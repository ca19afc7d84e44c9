/*
 * Gives the quest and mission families their client-side Make functions.
 */
#include "network/tcp/QuestsFamilies.h"

#include "network/tcp/MakeFamilies.h"

namespace Network {

EACH(COMPILE_FAMILY, QUESTS_FAMILIES)

}
