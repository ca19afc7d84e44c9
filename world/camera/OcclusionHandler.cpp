/*
 * Casts a ray from the camera to the target and fades the scenery it meets. Each pass compares the
 * renderers now in the way with those of the last pass, kept in _removedObject: those gone are
 * faded back in, new ones are faded out, and those in both lists are left alone. Nothing happens
 * while neither end of the ray has moved.
 */
#include <algorithm>

#include "platform/core/Id.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/motion/Animation.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/physics/Physics.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

namespace {

// Makes scenery transparent while it stands between the field camera and the unit that this follows.
class OcclusionHandler final : public Component {
  public:
    // After the camera has moved.
    static constexpr int Order = 1;

    void OnCreated() override { _tpsCamera = Object().Get<ThirdPersonCamera>(); }

    void OnLateUpdate() override {
        const NavigationAgent* const target = _tpsCamera ? _tpsCamera->TargetAgent() : nullptr;
        if (!target) return;
        const glm::vec3 from = Object().WorldPosition(), to = target->Position();
        if (from == _lastCameraPosition && to == _lastTargetPosition) return;
        _lastCameraPosition = from;
        _lastTargetPosition = to;

        std::vector<Ref<MeshRenderer>> inTheWay;
        // With the target out of view the list stays empty, so all that was faded comes back.
        if (_tpsCamera->IsTargetAgentVisible()) {
            for (const RayHit& hit :
                 Physics::RayAll({from, glm::normalize(to - from)}, glm::distance(from, to),
                                 Layers::Mask(Layers::TerrainObstacle))) {
                if (auto* renderer = hit.Object->Get<MeshRenderer>()) inTheWay.emplace_back(renderer);
            }
        }
        for (const Ref<MeshRenderer>& renderer : _removedObject) {
            // A renderer may have been destroyed since the last pass, so the reference is tested
            // first.
            if (renderer && std::ranges::count(inTheWay, renderer) == 0) Fade(*renderer, false);
        }
        for (const Ref<MeshRenderer>& renderer : inTheWay) {
            if (std::ranges::count(_removedObject, renderer) == 0) Fade(*renderer, true);
        }
        _removedObject = std::move(inTheWay);
    }

  private:
    static constexpr float CutoutTransparentValue = 0, AlphaBlendTransparentValue = 0.3f,
                           OpaqueAlphaValue = 1;
    static constexpr double FadeSeconds = 0.5;
    static constexpr float AlphaBlend = 2;

    static void Fade(MeshRenderer& renderer, bool away) {
        static const int32_t color = Id("_Color"), blendMode = Id("_BlendMode");
        // A fade still running is stopped first, so that two don't pull at the same alpha. An
        // alpha-blended material turned back at 0.65 goes on to 1 from there.
        KillAllOf(renderer);
        for (const Asset<Material>& own : renderer.OwnMaterials()) {
            if (!own || !own->Has(color) || !own->Has(blendMode)) continue;
            // Shares ownership, so the material lives as long as the animation; the alpha changes
            // and the colour stays.
            const auto setAlpha = [material = own.Shared()](float alpha) {
                material->SetColor(color, {glm::vec3(material->GetColor(color)), alpha});
            };
            // Other blend modes switch at once, to 0 or 1, with no values between.
            if (own->GetFloat(blendMode) != AlphaBlend) {
                setAlpha(away ? CutoutTransparentValue : OpaqueAlphaValue);
                continue;
            }
            Animate([material = own.Shared()] { return material->GetColor(color).a; }, setAlpha,
                    away ? AlphaBlendTransparentValue : OpaqueAlphaValue, FadeSeconds)
                .Target(&renderer);
        }
    }

    Ref<ThirdPersonCamera> _tpsCamera;
    std::vector<Ref<MeshRenderer>> _removedObject;
    glm::vec3 _lastCameraPosition{0}, _lastTargetPosition{0};
};

}

COMPONENT(OcclusionHandler);

}
