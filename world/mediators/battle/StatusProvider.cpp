/*
 * Converts each status update from the server into the game's own record and raises it with the
 * unit's id.
 */
#include "data/records/RecordConverters.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/battle/StatusMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

struct StatusProvider : Provider {
    explicit StatusProvider(StatusMediator& mediator) {
        Keep(GameServer::Instance().CharacterProtocol().OnStatusUpdateNotification.Add(
            [&](int64_t unitId, int64_t overallPower, const CollectionBonus&, const UnitStatus& sent) {
                CharacterStatus status = ToCharacterStatus(sent);
                // The overall power comes beside the status and not within it, so it is set after
                // the conversion and before the event is raised.
                status.OverallPower = overallPower;
                mediator.NotifyCharacterStatusUpdate.Raise(unitId, status);
            }));
    }
};
PROVIDER(StatusProvider, StatusMediator);

}

}
