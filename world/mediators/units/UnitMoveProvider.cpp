/*
 * Forwards the server's unit movements to the mediator, with both ends of the stretch converted to
 * glm vectors.
 */
#include "data/records/RecordConverters.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/units/UnitMoveMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

struct UnitMoveProvider : Provider {
    explicit UnitMoveProvider(UnitMoveMediator& mediator) {
        Keep(GameServer::Instance().MoveProtocol().OnMoveUnitNotification.Add(
            [&](int64_t unitId, float speed, const GmclPosition& start, const GmclPosition& end) {
                // Own and other units aren't told apart here, so a listener that treats the player
                // differently has to compare the id itself.
                mediator.NotifyUnitMove.Raise(unitId, speed, ToVector3(start), ToVector3(end));
            }));
    }
};
PROVIDER(UnitMoveProvider, UnitMoveMediator);

}

}
