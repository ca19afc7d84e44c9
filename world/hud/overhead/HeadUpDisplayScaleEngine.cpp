/*
 * Places the parts of each docker by its unit's style, then sizes, fades or switches off its
 * canvas by depth from the camera. An appear step finds the style id in the master data, and
 * ApplyStyle sets the roots and marks the docker ready; before that UpdateHUDScale leaves it
 * alone. Afterwards a move of the unit or the camera, a change of view angle or visibility, or a
 * completed teleport scales it again.
 */
#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "data/masterdata/UnitDisplay.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/Camera.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/hud/overhead/DockerScale.h"

namespace World {

namespace {

// Roots above the one hang on the upper anchor, those below the other on the lower.
constexpr float UpperRootPositionY = -4.5f, LowerRootPositionY = -5.5f;
// Where the anchors stand at the scale of one, for which the styles are written.
constexpr float UpperRestY = -0.38f, LowerRestY = -0.27f;

// Styles give heights for the whole canvas, so the rest height of the chosen anchor is taken off.
// A height of -1.38 goes below the upper anchor as -1, and -6.27 below the lower one as -6. From
// -5.5 to -4.5, or where the anchor is missing, the root hangs on the canvas with its height
// unchanged.
void PlaceRoot(const IHeadUpDisplayDockerComponent& docker, const Ref<SceneObject>& root,
               glm::vec2 position) {
    Rectangle* const area = root ? root->Get<Rectangle>() : nullptr;
    if (!area) return;
    SceneObject* parent = &docker.Canvas->Object();
    if (docker.UpperRoot && position.y > UpperRootPositionY) {
        parent = docker.UpperRoot.Get();
        position.y -= UpperRestY;
    } else if (docker.LowerRoot && position.y < LowerRootPositionY) {
        parent = docker.LowerRoot.Get();
        position.y -= LowerRestY;
    }
    // The parent is set first, because the anchored position counts from the new parent.
    root->SetParent(parent, Keep::Local);
    area->SetAnchoredPosition(position);
}

// In the order of drawing.
void ApplyStyle(IHeadUpDisplayDockerComponent& docker, const Data::HeadUpDisplayStyleTable::HUDStyle& style) {
    PlaceRoot(docker, docker.UnitNameRoot, style.NamePosition);
    PlaceRoot(docker, docker.ExpGaugeRoot, style.ExpGaugePosition);
    PlaceRoot(docker, docker.HealthBarRoot, style.HealthBarPosition);
    PlaceRoot(docker, docker.TargetCursorRoot, style.TargetCursorPosition);
    PlaceRoot(docker, docker.XMarkCursorRoot, style.XMarkCursorPosition);
    PlaceRoot(docker, docker.HarvestBalloonRoot, style.HarvestBalloonPosition);
    PlaceRoot(docker, docker.SkirmishCapacityRoot, style.SkirmishCapacityPosition);
    PlaceRoot(docker, docker.BattleRecruitRoot, style.BattleRecruitPosition);
    PlaceRoot(docker, docker.AnimaGaugeRoot, style.AnimaGaugePosition);
    PlaceRoot(docker, docker.ChatBalloonRoot, style.ChatBalloonPosition);
    PlaceRoot(docker, docker.SkillBalloonRoot, style.SkillBalloonPosition);
    if (docker.HitNoticeRoot) docker.HitNoticeRoot->SetLocalScale(style.HitNotice.Scale);
    // Set last, since UpdateHUDScale and HeadUpDisplayNamePlaceEngine skip a docker until then and
    // so do not meet one with half its roots placed.
    docker.IsReady = true;
}

// Gives each docker its unit's style, and keeps it readable however far from the camera the unit stands.
class HeadUpDisplayScaleEngine : public Engine,
                                 public Follows<HeadUpDisplayDockerNode, CameraNode>,
                                 public Steps<PlayerAppearInfo, CharacterAppearInfo, CreatureAppearInfo,
                                              HarvestAppearInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void AddNode(HeadUpDisplayDockerNode& node) override {
        // The node keeps these subscriptions because their callbacks refer to it and must not
        // outlast it.
        node.Keep(node.Transform->OnTransformChanged.Add([this, &node] { UpdateHUDScale(node); }));
        const auto showOrHide = [this, &node] {
            // UpdateHUDScale returns early for a unit that is not seen, so the canvas has to be
            // switched off here. For one that is seen, the scaling may still switch it off by
            // depth.
            node.HUDDocker->Canvas->SetEnabled(node.IsSeen());
            UpdateHUDScale(node);
        };
        node.Keep(node.Visible->OnVisibleChanged.Add([showOrHide](bool) { showOrHide(); }));
        node.Keep(node.HUDDocker->OnUnitHiddenChanged.Add(showOrHide));
    }

    void AddNode(CameraNode& node) override {
        _cameraNode = node;
        const auto updateAll = Bind<&HeadUpDisplayScaleEngine::UpdateAll>(this);
        // Depth is measured from the camera, so one move of it concerns all dockers.
        node.Keep(node.Transform->OnTransformChanged.Add(updateAll));
        node.Keep(node.ThirdPersonCamera->ThirdPersonCamera->OnUpdateFieldOfView.Add(updateAll));
    }

    void Step(PlayerAppearInfo& info, int) override { SetupRaceStyle(info.UnitId, info.Race); }
    void Step(CharacterAppearInfo& info, int) override { SetupRaceStyle(info.UnitId, info.Race); }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const row = Data::Master().CreatureTable->Find(info.MasterCreatureId);
        // Without a row no style is applied, and a docker that had none before stays unready and
        // unscaled.
        if (!row)
            return Log::Error(Format("Missing Creature From MasterCreatureId<{0}>", info.MasterCreatureId));
        SetupHeadUpDisplayStyle(info.UnitId, row->HudVisualKitId);
    }

    void Step(HarvestAppearInfo& info, int) override {
        const auto* const row = Data::Master().CollectObjectTable->Find(info.MasterHarvestId);
        if (!row)
            return Log::Error(
                Format("Missing HarvestObject From MasterHarvestId<{0}>", info.MasterHarvestId));
        SetupHeadUpDisplayStyle(info.UnitId, row->HudVisualKitId);
    }

    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::TeleportCompleted) UpdateAll();
    }

  private:
    void SetupRaceStyle(int64_t unitId, Types::Race race) {
        const auto* const row = Data::Master().RaceInfoTable->Find(race);
        if (!row) return Log::Error(Format("Missing RaceInfo Race<{0}>", race));
        SetupHeadUpDisplayStyle(unitId, row->HUDStyleRef);
    }

    void SetupHeadUpDisplayStyle(int64_t unitId, int32_t hudStyleId) {
        const auto* const node = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
        // The docker's node must exist when the unit's appear step comes, because adding a docker
        // later does not apply a style.
        if (!node) return;
        // Stored before the look-up, so the docker keeps the id even if the table has no such
        // style.
        node->HUDDocker->HeadUpDisplayStyleId = hudStyleId;
        const auto* const style = Data::Master().HeadUpDisplayStyleTable->Find(hudStyleId);
        if (!style) return Log::Error(Format("Missing HUDStyle data from hudStyleId<{0}>", hudStyleId));
        ApplyStyle(*node->HUDDocker, *style);
        UpdateHUDScale(*node);
    }

    void UpdateAll() {
        for (const auto& node : nodesDB.QueryNodes<HeadUpDisplayDockerNode>()) UpdateHUDScale(node);
    }

    void UpdateHUDScale(const HeadUpDisplayDockerNode& node) {
        IHeadUpDisplayDockerComponent& docker = *node.HUDDocker;
        if (!_cameraNode || !docker.IsAlive() || !docker.IsReady || !node.IsSeen()) return;
        // Only depth along z counts, not the true distance: with the camera at -10 and the unit at
        // 2 this is 12, however far to the side the unit stands.
        const float metres = node.Transform->Position().z - _cameraNode->Transform->Position().z;
        const DockerScale look = DockerScale::At(metres / DockerScale::DepthUnit,
                                                 _cameraNode->ThirdPersonCamera->RenderCamera->fieldOfView);
        docker.Canvas->SetEnabled(look.IsEnabled);
        docker.CanvasGroup->SetAlpha(look.Alpha);
        // Without a new size the canvas keeps its last scale and heights; only its visibility and
        // alpha have been brought up to date.
        if (!look.NewSize) return;
        SceneObject& canvas = docker.Canvas->Object();
        // Skips the write when the scale is the same as before.
        if (const glm::vec3 scale(look.NewSize->Scale); canvas.LocalScale() != scale)
            canvas.SetLocalScale(scale);
        // Kept on the docker because HeadUpDisplayNamePlaceEngine sets the same root each frame
        // from this height plus its own rise. Both must use the same sum, or the name would jump
        // between two heights.
        docker.UpperHeight = look.NewSize->UpperY;
        SetRootHeight(docker.UpperRoot, docker.UpperHeight + docker.Rise);
        SetRootHeight(docker.LowerRoot, look.NewSize->LowerY);
    }

    Ref<CameraNode> _cameraNode;
};
ENGINE(HeadUpDisplayScaleEngine);

}

}
