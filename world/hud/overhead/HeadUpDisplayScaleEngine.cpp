#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "data/masterdata/UnitDisplay.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/Ceiling.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/overhead/DockerScale.h"
#include "world/hud/overhead/NamePlaces.h"

namespace World {

namespace {

// Roots above the one hang on the upper anchor, those below the other on the lower.
constexpr float UpperRootPositionY = -4.5f, LowerRootPositionY = -5.5f;
// Where the anchors stand at the scale of one, for which the styles are written.
constexpr float UpperRestY = -0.38f, LowerRestY = -0.27f;

// Real seconds between two looks at who covers whom.
constexpr double CrowdInterval = 0.2;
// So many names stand above each other, and so much of the way to its place is left to one after a second.
constexpr float HighestPile = 3, RestAfterSecond = 0.001f;
// So short a way is not seen, and so long a name takes to fade.
constexpr float UnseenWay = 0.01f, NameFadeSeconds = 0.2f;
// In metres, as is what a name keeps free at the picture's edge.
constexpr float WidestName = 4, EdgeMargin = 0.12f;
// Of the basket beside what is gathered, with its words.
constexpr float GaugeSide = -1.35f, GaugeHalfWidth = 0.6f;
// Pixels of a name's own canvas, for the bar below it.
constexpr float BarRoom = 24;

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
    docker.IsReady = true;
}

void SetAnchorHeight(const Ref<SceneObject>& anchor, float y) {
    if (!anchor || anchor->ChildCount() == 0) return;
    const glm::vec3 place = anchor->LocalPosition();
    if (place.y != y) anchor->SetLocalPosition({place.x, y, place.z});
}

bool IsSeen(const HeadUpDisplayDockerNode& node) {
    return node.Visible->IsVisible && !node.HUDDocker->IsUnitHidden;
}

// What is to be read on a sign in the field, or over a head for a moment. Names keep off it.
class SignFace final : public Component {};
COMPONENT(SignFace);

// Gives each docker its unit's style, and keeps it readable however far from the camera the unit stands, and
// whoever stands beside it.
class HeadUpDisplayScaleEngine : public Engine,
                                 public Follows<HeadUpDisplayDockerNode, CameraNode>,
                                 public Steps<PlayerAppearInfo, CharacterAppearInfo, CreatureAppearInfo,
                                              HarvestAppearInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void AddNode(HeadUpDisplayDockerNode& node) override {
        node.Keep(node.Transform->OnTransformChanged.Add([this, &node] { UpdateHUDScale(node); }));
        const auto showOrHide = [this, &node] {
            node.HUDDocker->Canvas->SetEnabled(IsSeen(node));
            UpdateHUDScale(node);
        };
        node.Keep(node.Visible->OnVisibleChanged.Add([showOrHide](bool) { showOrHide(); }));
        node.Keep(node.HUDDocker->OnUnitHiddenChanged.Add(showOrHide));
    }

    void AddNode(CameraNode& node) override {
        _cameraNode = node;
        const auto updateAll = Bind<&HeadUpDisplayScaleEngine::UpdateAll>(this);
        node.Keep(node.Transform->OnTransformChanged.Add(updateAll));
        node.Keep(node.ThirdPersonCamera->ThirdPersonCamera->OnUpdateFieldOfView.Add(updateAll));
    }

    void Update() override {
        if (!_cameraNode) return;
        if (Clock::RealTime() >= _nextLookAtCrowd) {
            _nextLookAtCrowd = Clock::RealTime() + CrowdInterval;
            FindRoomForNames();
        }
        const float rest = std::pow(RestAfterSecond, float(Clock::UnscaledDelta()));
        for (const auto& node : nodesDB.QueryNodes<HeadUpDisplayDockerNode>()) {
            IHeadUpDisplayDockerComponent& docker = *node.HUDDocker;
            if (!docker.IsAlive() || !docker.IsReady) continue;
            const float rise = docker.WantedRise.value_or(0), alpha = docker.WantedRise ? 1 : 0;
            docker.Rise = std::abs(docker.Rise - rise) < UnseenWay ? rise : glm::mix(rise, docker.Rise, rest);
            SetAnchorHeight(docker.UpperRoot, docker.UpperHeight + docker.Rise);
            SceneObject& name = *docker.UnitNameRoot;
            KeepInPicture(name, 0, [&name] { return PreferredSize(name).x / 2 * name.LocalScale().x; });
            if (docker.HarvestGaugeRoot && docker.HarvestGaugeRoot->ChildCount() > 0)
                KeepInPicture(*docker.HarvestGaugeRoot, GaugeSide, [] { return GaugeHalfWidth; });
            if (docker.NameGroup->Alpha() != alpha)
                docker.NameGroup->SetAlpha(MoveTowards(docker.NameGroup->Alpha(), alpha,
                                                       float(Clock::UnscaledDelta()) / NameFadeSeconds));
        }
    }

    void Step(PlayerAppearInfo& info, int) override { SetupRaceStyle(info.UnitId, info.Race); }
    void Step(CharacterAppearInfo& info, int) override { SetupRaceStyle(info.UnitId, info.Race); }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const row = Data::Master().CreatureTable->Find(info.MasterCreatureId);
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
        if (!node) return;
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
        if (!_cameraNode || !docker.IsAlive() || !docker.IsReady || !IsSeen(node)) return;
        const float metres = node.Transform->Position().z - _cameraNode->Transform->Position().z;
        const DockerScale look = DockerScale::At(metres / DockerScale::DepthUnit,
                                                 _cameraNode->ThirdPersonCamera->RenderCamera->fieldOfView);
        docker.Canvas->SetEnabled(look.IsEnabled);
        docker.CanvasGroup->SetAlpha(look.Alpha);
        if (!look.NewSize) return;
        SceneObject& canvas = docker.Canvas->Object();
        if (const glm::vec3 scale(look.NewSize->Scale); canvas.LocalScale() != scale)
            canvas.SetLocalScale(scale);
        docker.UpperHeight = look.NewSize->UpperY;
        SetAnchorHeight(docker.UpperRoot, docker.UpperHeight + docker.Rise);
        SetAnchorHeight(docker.LowerRoot, look.NewSize->LowerY);
    }

    // What hangs over a unit at the picture's edge, or so far beside it. It goes with the unit once that has
    // left.
    void KeepInPicture(SceneObject& sign, float side, Delegate<float()> halfWidth) const {
        const Camera& camera = *_cameraNode->ThirdPersonCamera->RenderCamera;
        const auto onScreen = [&](float x) { return camera.ToScreen(sign.Parent()->ToWorld({x, 0, 0})).x; };
        const float middle = onScreen(0), metre = onScreen(1) - middle;
        if (metre <= 0) return;
        const float toLeft = middle / metre, toRight = float(camera.PixelWidth()) / metre - toLeft;
        float x = side;
        if (std::abs(std::min(toLeft, toRight)) < WidestName / 2) {
            const float half = halfWidth() + EdgeMargin, most = half + std::abs(side);
            x += std::clamp(half - toLeft - side, 0.0f, most) - std::clamp(half - toRight + side, 0.0f, most);
        }
        const glm::vec3 place = sign.LocalPosition();
        if (place.x != x) sign.SetLocalPosition({x, place.y, place.z});
    }

    // Where the name and the bar of a docker at rest are on the screen.
    Rect PlaceOfName(const IHeadUpDisplayDockerComponent& docker) const {
        const SceneObject& name = *docker.UnitNameRoot;
        const glm::vec2 half = PreferredSize(name) / 2.0f;
        const float rise = docker.Rise / name.LocalScale().y;
        const Camera& camera = *_cameraNode->ThirdPersonCamera->RenderCamera;
        return Rect::Between(camera.ToScreen(name.ToWorld({-half.x, -half.y - BarRoom - rise, 0})),
                             camera.ToScreen(name.ToWorld({half.x, half.y - rise, 0})));
    }

    // Where its skill is named, if one is, when the docker is at rest.
    std::optional<Rect> PlaceOfSkill(const IHeadUpDisplayDockerComponent& docker) const {
        const SceneObject& root = *docker.SkillBalloonRoot;
        const auto* const balloon = root.GetBelow<HeadUpDisplaySkillBalloonView>();
        if (!balloon) return std::nullopt;
        const Rect place = balloon->Place();
        const Camera& camera = *_cameraNode->ThirdPersonCamera->RenderCamera;
        return Rect::Between(camera.ToScreen(root.ToWorld({place.XMin(), place.YMin() - docker.Rise, 0})),
                             camera.ToScreen(root.ToWorld({place.XMax(), place.YMax() - docker.Rise, 0})));
    }

    std::vector<Rect> PlacesOfSigns() const {
        const Camera& camera = *_cameraNode->ThirdPersonCamera->RenderCamera;
        std::vector<Rect> places;
        for (const SignFace* sign : FindAll<SignFace>()) {
            const auto* const group = sign->Object().GetAbove<CanvasGroup>();
            if (group && group->Alpha() == 0) continue;
            const auto corners = Need(sign->Object().Get<Rectangle>()).WorldCorners();
            places.push_back(Rect::Between(camera.ToScreen(corners[0]), camera.ToScreen(corners[2])));
        }
        return places;
    }

    // A tall creature's would be behind the quest's goals.
    float BelowCeiling(const NamePlace& place, float rise) const {
        const Camera& camera = *_cameraNode->ThirdPersonCamera->RenderCamera;
        const Rect& highest = place.Skill ? *place.Skill : place.Name;
        const float width = float(camera.PixelWidth());
        const float ceiling =
            Tovanel::UI::Ceiling::HeightOver(highest.XMin() / width, highest.XMax() / width);
        return std::min(rise, ceiling * float(camera.PixelHeight()) - highest.YMax());
    }

    void FindRoomForNames() {
        struct Name {
            IHeadUpDisplayDockerComponent* Docker;
            int32_t Order;
            float Depth;
        };
        std::vector<Name> names;
        for (const auto& node : nodesDB.QueryNodes<HeadUpDisplayDockerNode>()) {
            IHeadUpDisplayDockerComponent& docker = *node.HUDDocker;
            docker.WantedRise = 0;
            if (docker.IsAlive() && docker.IsReady && IsSeen(node) && docker.UnitNameRoot->ChildCount() > 0)
                names.push_back({&docker, -docker.Canvas->sortingOrder, node.Transform->Position().z});
        }
        std::ranges::stable_sort(names, {},
                                 [](const Name& name) { return std::pair(name.Order, name.Depth); });
        if (names.empty()) return;
        std::vector<NamePlace> places;
        for (const Name& name : names)
            places.push_back({PlaceOfName(*name.Docker), PlaceOfSkill(*name.Docker)});
        const auto rises = StepAside(places, (HighestPile - 1) * places[0].Name.Height, PlacesOfSigns());
        for (size_t i = 0; i < names.size(); ++i) {
            const SceneObject& name = *names[i].Docker->UnitNameRoot;
            const float metres = (PreferredSize(name).y + BarRoom) * name.LocalScale().y;
            if (!rises[i]) {
                names[i].Docker->WantedRise.reset();
            } else if (const float rise = BelowCeiling(places[i], *rises[i]); rise != 0) {
                names[i].Docker->WantedRise = rise / places[i].Name.Height * metres;
            }
        }
    }

    double _nextLookAtCrowd = 0;
    Ref<CameraNode> _cameraNode;
};
ENGINE(HeadUpDisplayScaleEngine);

}

}
