/*
 * Builds the models of NPCs through the shared queue: the appear step notes the visual id and
 * enqueues the node, and Build loads the model when its turn comes, after any teleport. No
 * sequencer is told of the result.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/units/building/ViewBuildEngine.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"

namespace World {

namespace {

// Gives the people of an area their models.
class NpcViewBuildEngine : public QueuedViewBuildEngine<NpcViewNode>, public Steps<NpcAppearInfo> {
  public:
    explicit NpcViewBuildEngine(Composition& world) : QueuedViewBuildEngine(world, DelayBuildDuration) {}

    void Step(NpcAppearInfo& info, int) override {
        auto* const node = nodesDB.TryQueryNode<NpcViewNode>(info.UnitId);
        if (!node) return;
        node->View->NpcVisualKitId = info.NpcVisualKitId;
        Enqueue(*node);
    }

  private:
    Routine<> Build(Ref<NpcViewNode> node) override {
        INpcViewComponent& view = *node->View;
        // The former model goes before the new one is loaded, so a unit built a second time is
        // without a model meanwhile.
        view.ViewHandle.Release();
        view.ViewHandle = AsyncBuilder::BuildNpcAsync(*view.NpcView, view.NpcVisualKitId);
        co_await *view.ViewHandle;
        if (!node || view.ViewHandle.HasSucceeded()) co_return;
        Log::Error(Format("Failed to build npcView for unitId<{0}> masterCreatureVisualId<{1}>", node->ID,
                          view.NpcVisualKitId));
        GiveUp(view.ViewHandle, view.NpcView.Get());
    }
};

ENGINE(NpcViewBuildEngine);

}

}
