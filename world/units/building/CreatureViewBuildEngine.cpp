/*
 * Builds the models of creatures and summons through the shared queue. A build step notes the
 * wanted look on the view and enqueues the node; Build later reads it from there, so the latest
 * step before the build decides the look. After a success the view scale is set and the sequencer
 * is told, in that order, so that whoever follows finds the scale in place.
 */
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"
#include "world/units/building/ViewBuildEngine.h"
#include "world/units/presence/CreatureRows.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"

namespace World {

namespace {

// Gives creatures and summons their models; when many wait, those near the player first.
class CreatureViewBuildEngine : public QueuedViewBuildEngine<CreatureViewNode>,
                                public Steps<CreatureViewBuildInfo> {
  public:
    // With zero seconds between looks, the end of a teleport is noticed without the delay that
    // harvest points and NPCs accept.
    explicit CreatureViewBuildEngine(Composition& world) : QueuedViewBuildEngine(world, 0) {}

    void Step(CreatureViewBuildInfo& info, int condition) override {
        auto* const node = nodesDB.TryQueryNode<CreatureViewNode>(info.UnitId);
        if (condition != CreatureViewBuildCondition::BuildView || !node) return;
        node->View->MasterCreatureVisualId = info.CreatureVisualKitId;
        node->View->MasterCreatureId = info.MasterCreatureId;
        node->View->DoSpawnAnimation = info.DoSpawnAnimation;
        Enqueue(*node);
        // More than ten must wait, so the eleventh asks for a sort. Each step sets the flag anew
        // from the present length of the queue.
        _needSort = _pending.size() > SortTrigger;
    }

  private:
    static constexpr size_t SortTrigger = 10;

    void SortPending() override {
        const auto* const player = nodesDB.TryQueryNode<VisibleUnitNode>(PlayerId());
        // The player is checked first, so the request stays open until there is a position to
        // measure from. Once taken, it is cleared and later builds do not sort again.
        if (!player || !std::exchange(_needSort, false)) return;
        const float x = player->Transform->Position().x;
        // Only the distance along x counts: with the player at 10, creatures at 4, 11 and 30 are
        // 6, 1 and 20 away, so the one at 11 comes first. Equal distances keep their order of
        // arrival.
        std::ranges::stable_sort(_pending, {}, [x](const Ref<CreatureViewNode>& node) {
            return std::abs(node->Transform->Position().x - x);
        });
    }

    Routine<> Build(Ref<CreatureViewNode> node) override {
        ICreatureViewComponent& view = *node->View;
        view.ViewHandle.Release();
        view.ViewHandle = AsyncBuilder::BuildCreatureAsync(*view.CreatureView, view.MasterCreatureVisualId);
        co_await *view.ViewHandle;
        // The creature may have left during the load; view must not be touched then.
        if (!node) co_return;
        if (!view.ViewHandle.HasSucceeded()) {
            Log::Error(Format("Failed to build creatureView for unitId<{0}> masterCreatureVisualId<{1}>",
                              node->ID, view.MasterCreatureVisualId));
            co_return GiveUp(view.ViewHandle, view.CreatureView.Get());
        }
        SetupViewScale(*node);
        CreatureViewBuildInfo built{view.MasterCreatureVisualId, view.DoSpawnAnimation, view.MasterCreatureId,
                                    node->ID};
        _sequencer.Next(this, built, CreatureViewBuildCondition::BuildComplete);
    }

    static void SetupViewScale(CreatureViewNode& node) {
        const int32_t id = node.View->MasterCreatureId.value_or(-1);
        // Without a row for the id the scale stays as it was.
        if (const auto* row = Data::Master().CreatureTable->Find(id))
            node.ViewScale->ViewScale = SizeOf(*row);
    }

    CreatureViewBuildSequencer& _sequencer = Get<CreatureViewBuildSequencer>();
    bool _needSort = false;
};

ENGINE(CreatureViewBuildEngine);

}

}
