/*
 * Listens to the status updates of the game server and passes on the unit id with the level from
 * its collection bonus. It does not filter by character, so a listener must compare the id itself.
 */
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/equipment/CollectionStatusMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

struct CollectionStatusProvider : Provider {
    explicit CollectionStatusProvider(CollectionStatusMediator& mediator) {
        Keep(GameServer::Instance().CharacterProtocol().OnStatusUpdateNotification.Add(
            [&](int64_t unitId, int64_t, const CollectionBonus& bonus, const UnitStatus&) {
                mediator.NotifyCollectionLevelUpdate.Raise(unitId, bonus.Level);
            }));
    }
};
PROVIDER(CollectionStatusProvider, CollectionStatusMediator);

}

}
