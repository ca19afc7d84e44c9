/*
 * Fills the two gates with their protocol families, each built as the servers' end of its
 * protocol.
 */
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/QuestsFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "network/tcp/SocialFamilies.h"
#include "server/Family.h"
#include "server/Gate.h"

namespace Server {

// The one name serves twice: Teleport assigns the member Teleport and instantiates
// TeleportProtocol<ServerSide>, so both have to exist.
#define MAKE_FAMILY(Name) Name = Make<Network::Families::Name##Protocol<ServerSide>>();

GameGate::GameGate(const Troubles& troubles, Timers& timers) : Gate("game", troubles, timers) {
    EACH(MAKE_FAMILY, GAME_FAMILIES);
}

ChatGate::ChatGate(const Troubles& troubles, Timers& timers) : Gate("chat", troubles, timers) {
    EACH(MAKE_FAMILY, CHAT_FAMILIES);
}

}
