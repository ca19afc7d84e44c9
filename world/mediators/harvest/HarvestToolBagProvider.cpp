/*
 * Passes on the player's harvesting tools: the whole list when the server sends it, and the single
 * tool that comes with a harvest result.
 */
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/harvest/HarvestToolBagMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

struct HarvestToolBagProvider : Provider {
    explicit HarvestToolBagProvider(HarvestToolBagMediator& mediator) {
        auto& collect = GameServer::Instance().CollectProtocol();
        Keep(Relay(collect.OnCollectToolsNotification, mediator.NotifyHarvestToolBag));
        // The same notification brings the items obtained. They are skipped here because
        // PlayerHarvestProvider subscribes to it separately for them.
        Keep(collect.OnCollectResultNotification.Add(
            [&](const std::vector<ObtainedItemSet>&, const GmclCollectTool& tool) {
                mediator.NotifyHarvestTool.Raise(tool);
            }));
    }
};
PROVIDER(HarvestToolBagProvider, HarvestToolBagMediator);

}

}
