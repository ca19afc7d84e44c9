/*
 * Carries the steps of a teleport from the server to the mediator and sends the player's requests
 * to change area and to report that loading has ended. The begin notification is first completed
 * from the area's master data, because listeners also get a layout and a field id that the server
 * doesn't send. The other notifications are relayed directly. The teleport id links the steps, and
 * RequestLoadEnd sends it back to the server.
 */
#include "app/session/ErrorHandler.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/units/TeleportMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

auto& Teleports() { return GameServer::Instance().TeleportProtocol(); }

void OnReceiveLoadEndRequest(int64_t teleportId, SuccessResponse success, FailedResponse failed) {
    Log::Info("LoadEndRequest");
    Teleports().SendLoadEndRequest(teleportId, [=](TeleportResultCode code) {
        if (Succeeded(code, failed, "Failed LoadEndRequest : {0}")) success();
    });
}

void OnReceiveTeleportToAreaRequest(int32_t masterAreaId, SuccessResponse success, FailedResponse failed) {
    Log::Info(Format("SendTeleportToAreaRequest {0}", masterAreaId));
    Teleports().SendTeleportToAreaRequest(masterAreaId, std::nullopt, [=](TeleportToAreaResultCode code) {
        if (Succeeded(code, failed, "Failed To Teleport Because : {0}")) success();
    });
}

struct TeleportProvider : Provider {
    explicit TeleportProvider(TeleportMediator& mediator) {
        mediator.RequestLoadEnd = OnReceiveLoadEndRequest;
        mediator.RequestTeleportToArea = OnReceiveTeleportToAreaRequest;
        Keep(Relay(Teleports().OnTeleportNotification, mediator.NotifyTeleport));
        Keep(Relay(Teleports().OnEndTeleportNotification, mediator.NotifyEndTeleport));
        Keep(Relay(Teleports().OnEndAppearNotification, mediator.NotifyEndAppear));
        Keep(Teleports().OnBeginTeleportNotification.Add(
            [&](int64_t teleportId, int64_t areaId, int64_t masterAreaId, int32_t channelNumber) {
                // The row is found by master area id. The separate areaId isn't looked up but goes
                // on as NextAreaId.
                const auto* area = Master().ExcelAreaTable->Find(int32_t(masterAreaId));
                // Without the row there is no layout or field id to give, so the error is recorded
                // and NotifyBeginTeleport isn't raised.
                if (!area)
                    return App::ErrorHandler::AddError("Missing ExcelAreaData Id<{0}>!", {masterAreaId});
                // Designated initializers must keep the order in which TeleportInformation
                // declares its fields.
                mediator.NotifyBeginTeleport.Raise({.NextAreaId = areaId,
                                                    .NextAreaLayoutId = area->VisualKitId,
                                                    .NextChannelNumber = channelNumber,
                                                    .NextMasterAreaId = area->ID,
                                                    .NextMasterFieldId = area->FieldId,
                                                    .TeleportId = teleportId});
            }));
    }
};
PROVIDER(TeleportProvider, TeleportMediator);

}

}
