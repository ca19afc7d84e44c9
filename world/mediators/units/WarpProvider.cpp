/*
 * Sends the player's wish to enter a warp point to the server through the teleport protocol. The
 * answer just says whether the request was accepted; no area data comes with it.
 */
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/units/WarpMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

void OnReceiveEntryWarpPointRequest(int64_t warpPointId, SuccessResponse success, FailedResponse failed) {
    GameServer::Instance().TeleportProtocol().SendTeleportByWarpPointRequest(
        warpPointId, [=](TeleportByWarpPointResultCode code) {
            // `failed` is handed to Succeeded, and success runs when that returns true.
            if (Succeeded(code, failed)) success();
        });
}

struct WarpProvider : Provider {
    explicit WarpProvider(WarpMediator& mediator) {
        mediator.RequestEntryWarpPoint = OnReceiveEntryWarpPointRequest;
    }
};
PROVIDER(WarpProvider, WarpMediator);

}

}
