/*
 * Keeps a single gauge at a harvest point, showing the tool last used for that point's harvest
 * method. A harvest target or the player's own start of a harvest brings it up through
 * ShowHarvestGauge; the other steps refresh or hide it. The gauge arrives as a node of its own,
 * and until then each use is skipped by a null check.
 */
#include "data/events/DialogEvents.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/HeadUpDisplayWidgets.h"
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/overhead/HarvestViews.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

constexpr int32_t WornOutToolNotification = 90000001;

// Moves the one gauge to the point that the player targets or harvests.
class HeadUpDisplayHarvestGaugeEngine
    : public Engine,
      public Follows<HeadUpDisplayHarvestGaugeNode, HeadUpDisplayDockerNode>,
      public Steps<PlayerSelectTargetCommand, PlayerHarvestCommand, PlayerMoveToDestinationCommand,
                   TeleportInformation, UnitDisappearedInfo, HarvestObtainedItemInfo, BeginHarvestInfo> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override { _factory.Build(); }

    void AddNode(HeadUpDisplayHarvestGaugeNode& node) override {
        _gauge = node.View();
        Hide(AtOnce);
    }

    // It would be destroyed with the point that it hangs on.
    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        // A hide does not reset the carrier's id, so this also matches the last point that carried
        // the gauge, not just one where it is on view.
        if (node.ID == _carrierId) Hide(AtOnce);
    }

    void Step(PlayerSelectTargetCommand& selection, int condition) override {
        if (condition == PlayerSelectTargetCondition::SelectHarvestTarget)
            ShowHarvestGauge(selection.TargetUnitId);
        if (condition == PlayerSelectTargetCondition::SelectSkillTarget) Hide(Fading);
    }

    void Step(PlayerHarvestCommand& harvest, int condition) override {
        if (condition != PlayerHarvestCondition::EndHarvest) return;
        const std::optional<int64_t> target = Target();
        // The gauge stays only if the player has moved on to another harvest point. With 7 just
        // harvested and 9 targeted, it stays if 9 has a harvest view; with 7 still targeted, or
        // nothing, it fades.
        if (!target || target == harvest.HarvestUnitId || !nodesDB.TryQueryNode<HarvestViewNode>(*target))
            Hide(Fading);
    }

    void Step(PlayerMoveToDestinationCommand&, int) override { Hide(Fading); }

    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::PrepareForTeleport) Hide(AtOnce);
    }

    void Step(UnitDisappearedInfo& unit, int) override {
        // Without a target the optional is empty and equals no unit, so nothing is hidden.
        if (unit.UnitId == Target()) Hide(Fading);
    }

    void Step(HarvestObtainedItemInfo&, int) override {
        const std::optional<int64_t> target = Target();
        // It does not matter here who obtained the item: the tool comes from the player's own bag
        // and target.
        if (const auto tool = target ? ToolFor(*target) : nullptr; tool && _gauge) _gauge->UpdateGauge(tool);
    }

    void Step(BeginHarvestInfo& harvest, int) override {
        if (harvest.CharacterUnitId == PlayerId()) ShowHarvestGauge(harvest.HarvestUnitId);
    }

  private:
    static constexpr bool AtOnce = true, Fading = false;

    std::optional<int64_t> Target() const { return PlayerQueries(nodesDB).TargetingUnitId(); }

    // Null if the player has no tool bag or the unit is no harvest point; callers then leave the
    // gauge as it is.
    IHarvestToolBagComponent::Tool ToolFor(int64_t harvestUnitId) const {
        const auto* const bag = nodesDB.TryQueryNode<HarvestToolBagNode>(PlayerId());
        const auto* const point = nodesDB.TryQueryNode<HarvestViewNode>(harvestUnitId);
        return bag && point ? bag->HarvestToolBag->GetLastUseHarvestTool(point->View->HarvestMethod)
                            : nullptr;
    }

    void ShowHarvestGauge(int64_t harvestUnitId) {
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(harvestUnitId);
        const auto tool = ToolFor(harvestUnitId);
        // Leaves before anything is changed, so a gauge already on view stays at its former point.
        if (!docker || !tool || !_gauge) return;
        _carrierId = harvestUnitId;
        _gauge->Show(*docker->HUDDocker->HarvestGaugeRoot, tool);
        // Posted on each showing, so both targeting a point and beginning to harvest it will
        // notify while the tool has no durability left.
        if (tool->Durability() <= 0) Tovanel::Events::SimpleNotificationEvent::Post(WornOutToolNotification);
    }

    void Hide(bool hideImmediate) {
        if (_gauge) _gauge->Hide(hideImmediate);
    }

    HeadUpDisplayHarvestGaugeFactory& _factory = Get<HeadUpDisplayHarvestGaugeFactory>();
    Ref<HeadUpDisplayHarvestGaugeView> _gauge;
    std::optional<int64_t> _carrierId;
};
ENGINE(HeadUpDisplayHarvestGaugeEngine);

}

}
