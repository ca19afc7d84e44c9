/*
 * Sizes shadows when units appear, then shows, hides and moves them every frame along with the
 * body. Appear steps take the scale from master data, while a list of handlers, one for each unit
 * view node, does the work per frame. Each handler remembers the bone it follows for as long as
 * the model is active. NPC shadows are only shown or hidden in Update, not moved.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/units/presence/CreatureRows.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/StandIn.h"
#include "world/views/skeleton/LegacySkeleton.h"
#include "world/views/skeleton/ShadowView.h"

namespace World {

namespace {

// Gives each unit a shadow of its size, and keeps that under its hips.
class UnitShadowEngine
    : public Engine,
      public Follows<UnitViewNode>,
      public Steps<CreatureAppearInfo, SummonAppearInfo, NpcAppearInfo, UnitDisappearedInfo> {
  public:
    using Engine::Engine;

    void AddNode(UnitViewNode& node) override { _shadowHandlers.push_back({node, {}}); }
    void RemoveNode(UnitViewNode& node) override {
        // Handlers are matched by the address of their node, so this must run while the node still
        // exists.
        std::erase_if(_shadowHandlers,
                      [&](const ShadowHandler& handler) { return handler.Unit.Get() == &node; });
    }

    void Update() override {
        for (ShadowHandler& handler : _shadowHandlers) handler.UpdatePosition();
        for (const NpcViewNode& npc : nodesDB.QueryNodes<NpcViewNode>())
            if (npc.View->NpcView) ShowWithBody(*npc.Shadow->ShadowView, *npc.View->NpcView);
    }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const unit = nodesDB.TryQueryNode<UnitViewNode>(info.UnitId);
        // Each lookup is made only if the one before it succeeded; if any fails, the shadow stays
        // as it was. A creature with size x of 2 gets the scale (2, 1, 1).
        const auto size = unit ? FindCreatureSize(info.MasterCreatureId) : std::nullopt;
        if (const auto* visual = size ? FindCreatureVisual(info.CreatureVisualKitId) : nullptr)
            Set(*unit->Shadow, visual->HasShadow, {size->x, size->x / 2, 1});
    }

    void Step(SummonAppearInfo& info, int) override {
        const auto* const unit = nodesDB.TryQueryNode<UnitViewNode>(info.UnitId);
        // Summons, like NPCs, take the scale from their visual row instead of working it out from
        // a size.
        if (const auto* visual = unit ? FindCreatureVisual(info.CreatureVisualKitId) : nullptr)
            Set(*unit->Shadow, visual->HasShadow, visual->ShadowScale);
    }

    void Step(NpcAppearInfo& info, int) override {
        const auto* const npc = nodesDB.TryQueryNode<NpcViewNode>(info.UnitId);
        if (!npc) return;
        const auto* const visual = Data::Master().NpcInfoTable->Find(info.NpcVisualKitId);
        if (!visual)
            return App::ErrorHandler::AddDevError("Missing NpcVisualKitId {0}", {info.NpcVisualKitId});
        Set(*npc->Shadow, visual->HasShadow, visual->ShadowScale);
    }

    void Step(UnitDisappearedInfo& info, int) override {
        if (const auto* unit = nodesDB.TryQueryNode<UnitViewNode>(info.UnitId))
            unit->Shadow->ShadowView->SetActive(false);
    }

  private:
    // The body takes a while to build.
    static void ShowWithBody(ShadowView& shadow, const LegacyUnit& view) {
        shadow.Object().SetActive(view.IsActiveModel() || HasStandIn(view));
    }

    // TrackingRoot is empty until a skeleton has been found, and is emptied again whenever the
    // model is not active.
    struct ShadowHandler {
        Ref<UnitViewNode> Unit;
        Ref<SceneObject> TrackingRoot;

        void UpdatePosition() {
            ShadowView& shadow = *Unit->Shadow->ShadowView;
            const LegacyUnit& view = *Unit->View->UnitView;
            // A shadow whose view is not active is left alone, so ShowWithBody below does not
            // switch its object on again.
            if (!shadow.IsActive()) return;
            // The body goes some seconds before the unit does.
            if (view.CurrentStateIs(UnitControllerState::Despawn)) return shadow.SetActive(false);
            ShowWithBody(shadow, view);
            if (!view.IsActiveModel()) {
                TrackingRoot = nullptr;
                return shadow.InitializePosition();
            }
            // The skeleton is asked for only while no bone is held, which spares the search by
            // name in later frames. "Hips" is tried first, then "Hip" or the root.
            if (const LegacySkeleton* skeleton = TrackingRoot ? nullptr : view.GetSkeleton()) {
                const LegacyBone* const hips = skeleton->GetBone("Hips");
                TrackingRoot = (hips ? *hips : skeleton->GetBoneOrRoot("Hip")).Transform;
            }
            // Only x follows the bone, so the shadow does not rise and fall with the hips.
            if (TrackingRoot) shadow.SetPositionX(TrackingRoot->WorldPosition().x);
        }
    };

    // With a shadow only the scale is set; nothing is switched on here. Without one the view is
    // made inactive.
    static void Set(const IShadowComponent& shadow, bool hasShadow, const glm::vec3& scale) {
        if (hasShadow) {
            shadow.ShadowView->SetScale(scale);
        } else {
            shadow.ShadowView->SetActive(false);
        }
    }

    std::vector<ShadowHandler> _shadowHandlers;
};

ENGINE(UnitShadowEngine);

}

}
