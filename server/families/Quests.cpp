/*
 * Compiles Gate::Make for the server's end of the quest families.
 */
#include "network/tcp/QuestsFamilies.h"
#include "server/families/MakeFamilies.h"

namespace Server {

EACH(COMPILE_FAMILY, QUESTS_FAMILIES)

}
