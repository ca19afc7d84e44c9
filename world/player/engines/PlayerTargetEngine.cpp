/*
 * Writes the player's chosen target to his target node and clears it when it no longer serves. A
 * selection sets it, joining a skirmish or teleporting clears it whoever it is, and the death,
 * disappearance or harvest of a unit clears it if that unit is the target.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"

namespace World {

namespace {

// Keeps whom the player has chosen, for as long as there is anything to be done with that unit.
class PlayerTargetEngine
    : public Engine,
      public Steps<PlayerSelectTargetCommand, UnitDisappearedInfo, UnitDeadInfo, TeleportInformation,
                   PlayerHarvestCommand, PlayerJoinSkirmishCommand> {
  public:
    using Engine::Engine;

    void Step(PlayerSelectTargetCommand& selection, int condition) override {
        if (condition == PlayerSelectTargetCondition::CancelSelectTarget) {
            Set({});
        } else {
            Set(selection.TargetUnitId);
        }
    }
    void Step(UnitDisappearedInfo& unit, int) override { Drop(unit.UnitId); }
    void Step(UnitDeadInfo& unit, int) override { Drop(unit.UnitId); }
    void Step(PlayerHarvestCommand& harvest, int) override { Drop(harvest.HarvestUnitId); }
    void Step(PlayerJoinSkirmishCommand&, int) override { Set({}); }
    void Step(TeleportInformation&, int) override { Set({}); }

  private:
    // An empty value means no target. If the player has no target node yet, the choice is not kept
    // for later.
    void Set(std::optional<int64_t> unitId) const {
        if (const auto* player = nodesDB.TryQueryNode<PlayerTargetNode>(PlayerId()))
            player->Target->TargetingUnitId = unitId;
    }

    void Drop(int64_t unitId) const {
        const auto* const player = nodesDB.TryQueryNode<PlayerTargetNode>(PlayerId());
        // With target 7, the death of unit 9 changes nothing and that of unit 7 clears it. An
        // empty target equals no id, so it stays empty.
        if (player && player->Target->TargetingUnitId == unitId) Set({});
    }
};
ENGINE(PlayerTargetEngine);

}

}
