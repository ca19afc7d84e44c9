/*
 * Moves far scenery with the camera and recolours background materials. OnEnabled records where
 * the children stand and OnDisabled puts them back; in between, each late update lets the recorded
 * positions drift and derives the shown ones from them. The shown positions are not read back, so
 * the parallax and the sinking do not add up from frame to frame. The tone mapper gathers its
 * renderers once and hands them its values in a property block.
 */
#include "world/area/Backgrounds.h"

#include <algorithm>

#include "platform/core/Id.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

COMPONENT(BackgroundManager);
COMPONENT(BackgroundToneMapper);

void BackgroundManager::OnEnabled() {
    const auto* const camera = Find<ThirdPersonCamera>();
    if (!camera) return;
    _targetCamera = camera->EngineCamera();
    // The share of the camera's way that the scenery goes along. A Distance of 250 with a far
    // plane of 1000 gives 0.25, so 8 units of camera movement shift it by 2. At the limit of 1 it
    // keeps pace with the camera.
    _cameraParallax = std::min(1.f, Distance / _targetCamera->farthest);
    for (SceneObject* child : Object().Children(true))
        _children.push_back({child, child->WorldPosition(), child->WorldPosition()});
}

void BackgroundManager::OnStart() {
    if (_targetCamera) RegisterLateUpdate();
}

void BackgroundManager::Scroll() {
    const float left = ScrollBounds.Min().x, right = ScrollBounds.Max().x;
    // Without a real width between the edges, the wrapping below would have no room to bring a
    // child back into.
    if (std::abs(ScrollSpeed) <= 0.001f || std::abs(right - left) <= 0.1f) return;
    for (Child& child : _children) {
        const float x = child.Scrolled.x + ScrollSpeed * float(Clock::GameDelta());
        // What passes an edge keeps its overshoot, so the spacing between children holds: with
        // edges at -64 and 64, an x of 65 becomes -63. It wraps once a frame, which is enough
        // while a step is shorter than the width.
        child.Scrolled.x = x < left ? right - (left - x) : x > right ? left + (x - right) : x;
    }
}

void BackgroundManager::ManagedLateUpdate() {
    if (!_targetCamera) return;
    Scroll();
    const glm::vec3 camera = _targetCamera->Object().WorldPosition();
    // The 0 keeps the authored depth, so the camera can come nearer to the scenery or move away
    // from it.
    const glm::vec3 shift = (camera - InitialCameraPosition) * glm::vec3(_cameraParallax, _cameraParallax, 0);
    for (const Child& child : _children) {
        glm::vec3 position = child.Scrolled + shift;
        // Nearer than Horizon nothing sinks; beyond it the drop grows with the square. With
        // Horizon 100 and Curvature 2, a child 150 in front of the camera is 50 beyond and sinks
        // by 2500 * 2 / 1000 = 5.
        const float beyond = std::max(0.f, position.z - camera.z - Horizon);
        position.y -= beyond * beyond * Curvature / 1000;
        if (child.Object) child.Object->SetWorldPosition(position);
    }
}

void BackgroundManager::OnDisabled() {
    // The list is emptied as well, or the next OnEnabled would add the children a second time.
    for (const Child& child : std::exchange(_children, {})) {
        if (child.Object) child.Object->SetWorldPosition(child.Initial);
    }
}

void BackgroundToneMapper::OnCreated() {
    const auto isBackground = [](const Asset<Material>& material) {
        return material && material->GetShader() == Shader::Find(BackgroundShaderName);
    };
    std::vector<Renderer*> renderers = Object().GetAll<Renderer>();
    // Those below are asked just when the object has no renderer of its own, whatever shader its
    // own ones use.
    if (renderers.empty()) renderers = Object().GetAllBelow<Renderer>();
    for (Renderer* renderer : renderers) {
        if (std::ranges::any_of(renderer->SharedMaterials, isBackground)) _renderers.emplace_back(renderer);
    }
}

void BackgroundToneMapper::Set(const glm::vec3& exponents, const Color& color, float power) {
    static const int32_t blend = Id("_BlendColor"), correction = Id("_ColorCorrectionParameters");
    // A block overrides values for a renderer and leaves the shared material as it is for other
    // objects.
    PropertyBlock block;
    block.SetColor(blend, color);
    // -1 gives a hundredth, 0 one, 1 ten.
    block.SetVector(correction, {glm::pow(glm::vec3(100), exponents * (0.75f - 0.25f * exponents)), power});
    for (const Ref<Renderer>& renderer : _renderers) {
        if (renderer) renderer->SetBlock(block);
    }
}

}
