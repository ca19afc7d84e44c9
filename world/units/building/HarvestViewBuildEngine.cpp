/*
 * Prepares harvest points: the appear step sets the harvest method, the visual id and the touch
 * box at once, and the model follows through the shared queue. A point can therefore be touched
 * before its model has loaded, or without ever having one.
 */
#include "assets/AssetSystem.h"
#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Template.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/units/building/ViewBuildEngine.h"
#include "world/views/Harvest.h"

namespace World {

namespace {

// Such a point is only a place to tap.
constexpr int32_t EmptyVisualKitId = 0;

// Gives harvest points their models and the size of their touch boxes.
class HarvestViewBuildEngine : public QueuedViewBuildEngine<HarvestViewNode>,
                               public Steps<HarvestAppearInfo> {
  public:
    explicit HarvestViewBuildEngine(Composition& world) : QueuedViewBuildEngine(world, DelayBuildDuration) {}

    void Step(HarvestAppearInfo& info, int) override {
        auto* const node = nodesDB.TryQueryNode<HarvestViewNode>(info.UnitId);
        if (!node) return;
        const auto* const row = Data::Master().CollectObjectTable->Find(info.MasterHarvestId);
        // Nothing on the node has been changed at this point, so a point with an unknown id keeps
        // its former state.
        if (!row) return Log::Error(Format("Missing harvestData masterHarvestId {0}", info.MasterHarvestId));
        node->View->HarvestMethod = row->CollectMethod;
        node->View->MasterHarvestVisualId = row->VisualKitId;
        // The box comes from the appear info and not from the model, so it is set for points
        // without a model as well.
        node->Touchable->Collider->SetCenter(info.InteractableRange.Center);
        node->Touchable->Collider->SetSize(info.InteractableRange.Size());
        // A point without a visual is never queued, which keeps Build from logging it as missing.
        if (row->VisualKitId != EmptyVisualKitId) Enqueue(*node);
    }

  private:
    Routine<> Build(Ref<HarvestViewNode> node) override {
        IHarvestViewComponent& view = *node->View;
        const auto* const row = Data::Master().CollectObjectDefTable->Find(view.MasterHarvestVisualId);
        if (!row)
            co_return Log::Error(Format("Missing collectObjectVisualKitId {0}", view.MasterHarvestVisualId));
        // Taken before the wait, so the row is not needed after it.
        const float scale = row->Scale;
        view.ViewHandle = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(row->ModelAssetPath);
        const Asset<SceneObject> model = co_await *view.ViewHandle;
        // RemoveNode has released the handle if the point left during the load; neither it nor the
        // view may be used.
        if (!node) co_return;
        if (!model) co_return view.ViewHandle.Release();
        view.HarvestView->SetView(*Instantiate(*model));
        view.HarvestView->SetScale(scale);
    }
};

ENGINE(HarvestViewBuildEngine);

}

}
