/*
 * Passes on the server's word that a character has begun or ended harvesting, each to its own
 * event. It keeps no state and makes no requests, so listeners must track who is harvesting.
 */
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/harvest/HarvestMediator.h"

namespace World {

namespace {

using namespace Network;

struct HarvestProvider : Provider {
    explicit HarvestProvider(HarvestMediator& mediator) {
        auto& collect = GameServer::Instance().CollectProtocol();
        Keep(Relay(collect.OnCollectBeginNotification, mediator.NotifyBeginHarvest));
        Keep(Relay(collect.OnCollectEndNotification, mediator.NotifyEndHarvest));
    }
};
PROVIDER(HarvestProvider, HarvestMediator);

}

}
