/*
 * Stores the harvesting tools that the server sends in a component on the player's node. Both
 * notifications reach it through Bag(), so either may come first. Only the one for a single tool
 * goes on to the sequencer.
 */
#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/mediators/harvest/HarvestToolBagMediator.h"

namespace World {

namespace {

using Types::GmclCollectTool;

// Keeps the player's harvesting tools as the server reports them.
class HarvestToolBagEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyHarvestToolBag += Bind<&HarvestToolBagEngine::OnReceiveHarvestToolBagNotify>(this);
        _server.NotifyHarvestTool += Bind<&HarvestToolBagEngine::OnReceiveHarvestToolNotify>(this);
    }

  private:
    // Looks the node up anew on each call and builds it if there is none, so callers need no check
    // for a missing node.
    IHarvestToolBagComponent& Bag() {
        auto* node = nodesDB.TryQueryNode<HarvestToolBagNode>(PlayerId());
        return *(node ? *node : _factory.Build(PlayerId())).HarvestToolBag;
    }

    void OnReceiveHarvestToolBagNotify(const std::vector<GmclCollectTool>& tools) {
        IHarvestToolBagComponent& bag = Bag();
        // This merges: a tool that the list lacks is not taken out here.
        for (const GmclCollectTool& tool : tools) bag.AddOrUpdateHarvestTool(tool);
    }

    void OnReceiveHarvestToolNotify(const GmclCollectTool& tool) {
        Bag().AddOrUpdateHarvestTool(tool);
        // Comes after the bag is updated, so that what this step sets off finds the tool's new
        // state.
        _sequencer.Next(this, HarvestObtainedItemInfo(), PlayerHarvestCondition::UpdateHarvestGauge);
    }

    HarvestToolBagFactory& _factory = Get<HarvestToolBagFactory>();
    PlayerHarvestSequencer& _sequencer = Get<PlayerHarvestSequencer>();
    HarvestToolBagMediator& _server = Get<HarvestToolBagMediator>();
};
ENGINE(HarvestToolBagEngine);

}

}
