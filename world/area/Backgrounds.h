#pragma once

#include <vector>

#include "foundation/ManagedBehaviour.h"
#include "platform/core/Bounds.h"
#include "platform/core/Color.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Renderer.h"

namespace World {

using namespace Platform;

// Moves all below it as a far layer of scenery: it drifts sideways, goes along with the field camera the more
// the farther it is, and sinks behind the horizon.
class BackgroundManager final : public Foundation::ManagedBehaviour {
  public:
    // With the camera here everything stands as authored.
    static constexpr glm::vec3 InitialCameraPosition{-88, 10, -15};

    // What drifts out at one side comes in at the other.
    Bounds2 ScrollBounds{{0, 0}, {128, 32}};
    float ScrollSpeed = 0;
    float Distance = 0;
    float Curvature = 0, Horizon = 0;
    FIELDS(ScrollBounds, ScrollSpeed, Distance, Curvature, Horizon);

    bool IsParallaxEnabled() const { return Distance != 0; }

    void OnEnabled() override;
    void OnStart() override;
    void ManagedLateUpdate() override;
    void OnDisabled() override;

  private:
    struct Child {
        Ref<SceneObject> Object;
        glm::vec3 Initial, Scrolled;
    };

    void Scroll();

    std::vector<Child> _children;
    Ref<Camera> _targetCamera;
    float _cameraParallax = 0;
};

// Recolours the backgrounds on its object, or else those below it. Nothing uses it yet.
class BackgroundToneMapper final : public Component {
  public:
    static constexpr const char* BackgroundShaderName = "Tovanel/Background";

    Color blendColor{0.5f, 0.5f, 0.5f, 1};
    float blendPower = 0;
    glm::vec3 gamma{0};
    FIELDS(blendColor, blendPower, gamma);

    void OnCreated() override;
    void OnEnabled() override { Set(gamma, blendColor, blendPower); }
    void OnAnimated() override { OnEnabled(); }
    void OnDisabled() override { Set({}, {0.5f, 0.5f, 0.5f, 1}, 0); }

  private:
    void Set(const glm::vec3& exponents, const Color& color, float power);

    std::vector<Ref<Renderer>> _renderers;
};

}
