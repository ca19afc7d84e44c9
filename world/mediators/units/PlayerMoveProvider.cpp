/*
 * Sends the player's walks and stops to the server and turns the answer into the caller's success
 * or failure callback. Both use the same begin-move request and differ in the path they send and
 * in how much of the answer they use. A walk passes on speed, position and perhaps a new
 * destination; a stop reports just the outcome.
 */
#include "data/records/RecordConverters.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/units/PlayerMoveMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

auto& Moves() { return GameServer::Instance().MoveProtocol(); }

using Positions = std::vector<GmclPosition>;

void OnReceiveMoveRequest(glm::vec3 startPosition, const std::vector<glm::vec3>& path, Facing facing,
                          MoveSuccessResponse success, MoveFailedResponse failed) {
    Positions corners;
    // Corners go without a facing; it travels with the start position alone.
    for (const glm::vec3& corner : path) corners.push_back(ToGmclPosition(corner));
    Moves().SendBeginMoveUnitRequest(
        ToGmclPosition(startPosition, facing), corners,
        [=](MoveResult result, float speed, const Positions& granted) {
            if (result == MoveResult::Success) return success(speed);
            const bool offersAnotherWay =
                result == MoveResult::PathPartialSuccess || result == MoveResult::FindNearCoordinate;
            std::optional<glm::vec3> newDestination;
            // The first granted point is taken as the current position and the last as the new
            // destination, so two are needed. PathPartialSuccess with A, B, C gives position A and
            // destination C; with A alone it gives no destination.
            if (offersAnotherWay && granted.size() >= 2) newDestination = ToVector3(granted.back());
            // With no granted points, the start position of the request stands in for the current
            // one.
            failed(speed, granted.empty() ? startPosition : ToVector3(granted.front()), newDestination,
                   result);
        });
}

// To the server a stop is a last short walk.
void OnReceiveStopMoveRequest(glm::vec3 currentPosition, glm::vec3 stopPosition, Facing facing,
                              SuccessResponse success, FailedResponse failed) {
    const GmclPosition now = ToGmclPosition(currentPosition, facing);
    Moves().SendBeginMoveUnitRequest(
        now, {now, ToGmclPosition(stopPosition)}, [=](MoveResult result, float, const Positions&) {
            if (Succeeded(result, failed, "[StopMove] BeginMoveUnitRequest Failed : {0}")) success();
        });
}

struct PlayerMoveProvider : Provider {
    explicit PlayerMoveProvider(PlayerMoveMediator& mediator) {
        mediator.RequestMove = OnReceiveMoveRequest;
        mediator.RequestStopMove = OnReceiveStopMoveRequest;
    }
};
PROVIDER(PlayerMoveProvider, PlayerMoveMediator);

}

}
