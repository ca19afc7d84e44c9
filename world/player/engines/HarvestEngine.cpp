/*
 * Turns the server's word of a harvest begun or ended into steps of the harvest sequencer, for
 * whichever character it names. A begin needs the harvest unit to be on the field, while an end
 * carries only the character and goes through unchecked.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/mediators/harvest/HarvestMediator.h"

namespace World {

namespace {

// Tells the field who begins and ends harvesting, the player too.
class HarvestEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyBeginHarvest += Bind<&HarvestEngine::OnReceiveBeginHarvestNotify>(this);
        _server.NotifyEndHarvest += Bind<&HarvestEngine::OnReceiveEndHarvestNotify>(this);
    }

  private:
    void OnReceiveBeginHarvestNotify(int64_t characterUnitId, int64_t harvestUnitId) {
        // A begin for a unit without a view node goes no further than the log, so the sequencer
        // gets no BeginHarvest from here for it.
        if (!nodesDB.TryQueryNode<HarvestViewNode>(harvestUnitId))
            return Log::Warning(Format("Missing HarvestUnit <{0}>", harvestUnitId));
        _sequencer.Next(this, BeginHarvestInfo{characterUnitId, harvestUnitId},
                        HarvestCondition::BeginHarvest);
    }

    void OnReceiveEndHarvestNotify(int64_t characterUnitId) {
        _sequencer.Next(this, EndHarvestInfo{characterUnitId}, HarvestCondition::EndHarvest);
    }

    HarvestMediator& _server = Get<HarvestMediator>();
    HarvestSequencer& _sequencer = Get<HarvestSequencer>();
};
ENGINE(HarvestEngine);

}

}
