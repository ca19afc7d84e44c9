/*
 * Instantiates Make for each family of the quests table.
 */
#include "network/tcp/QuestsFamilies.h"
#include "tests/server/families/MakeFamilies.h"

namespace Wire {

EACH(COMPILE_FAMILY, QUESTS_FAMILIES)

}
