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
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/overhead/NamePlaces.h"

namespace World {

namespace {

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

// What is to be read on a sign in the field, or over a head for a moment. Names keep off it.
class SignFace final : public Component {};
COMPONENT(SignFace);

// Keeps names readable whoever stands beside their unit: in crowds, at the picture's edge and below what lies
// over the field.
class HeadUpDisplayNamePlaceEngine : public Engine, public Follows<CameraNode> {
  public:
    using Engine::Engine;

    void AddNode(CameraNode& node) override { _cameraNode = node; }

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
            SetRootHeight(docker.UpperRoot, docker.UpperHeight + docker.Rise);
            SceneObject& name = *docker.UnitNameRoot;
            KeepInPicture(name, 0, [&name] { return PreferredSize(name).x / 2 * name.LocalScale().x; });
            if (docker.HarvestGaugeRoot && docker.HarvestGaugeRoot->ChildCount() > 0)
                KeepInPicture(*docker.HarvestGaugeRoot, GaugeSide, [] { return GaugeHalfWidth; });
            if (docker.NameGroup->Alpha() != alpha)
                docker.NameGroup->SetAlpha(MoveTowards(docker.NameGroup->Alpha(), alpha,
                                                       float(Clock::UnscaledDelta()) / NameFadeSeconds));
        }
    }

  private:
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
            if (docker.IsAlive() && docker.IsReady && node.IsSeen() && docker.UnitNameRoot->ChildCount() > 0)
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
ENGINE(HeadUpDisplayNamePlaceEngine);

}

}
