/*
 * Passes each update notification of the game server's RozizIvuvo protocol straight on to the
 * mediator's event. Nothing is filtered or converted here, and the relay is set up in the
 * constructor.
 */
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/currency/RozizIvuvoBagMediator.h"

namespace World {

namespace {

using namespace Network;

struct RozizIvuvoBagProvider : Provider {
    explicit RozizIvuvoBagProvider(RozizIvuvoBagMediator& mediator) {
        Keep(Relay(GameServer::Instance().RozizIvuvoProtocol().OnUpdateNotification,
                   mediator.NotifyRozizIvuvoUpdateHandler));
    }
};
PROVIDER(RozizIvuvoBagProvider, RozizIvuvoBagMediator);

}

}
