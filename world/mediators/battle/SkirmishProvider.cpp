/*
 * Relays the server's notifications about fights to the mediator: deleted ids, the list and single
 * updates each have an event of their own. It sends no requests and keeps no fights, so a listener
 * must hold the list itself.
 */
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/battle/SkirmishMediator.h"

namespace World {

namespace {

using namespace Network;

struct SkirmishProvider : Provider {
    explicit SkirmishProvider(SkirmishMediator& mediator) {
        auto& groups = GameServer::Instance().BattleGroupProtocol();
        Keep(Relay(groups.OnDeleteNotification, mediator.NotifySkirmishDelete));
        Keep(Relay(groups.OnSkirmishListNotification, mediator.NotifySkirmishList));
        Keep(Relay(groups.OnUpdateNotification, mediator.NotifySkirmishUpdate));
    }
};
PROVIDER(SkirmishProvider, SkirmishMediator);

}

}
