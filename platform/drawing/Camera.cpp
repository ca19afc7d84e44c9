/*
 * Keeps the settings of a camera, turns places between world, viewport and screen, and builds the
 * view that CameraPass draws with. Enabled cameras stand in one shared list, which OnEnabled and
 * OnDisabled change and Main and All read. Sizes and conversions follow the target if there is
 * one, or else the screen. Loose meshes and a replacement shader are only stored here; CameraPass
 * reads them when it collects what to draw.
 */
#include "platform/drawing/Camera.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/drawing/CameraPass.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/materials/Material.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"

namespace Platform {

namespace {

// In the order of enabling. The pointers own nothing, so a camera has to leave the list before it
// dies.
std::vector<Camera*>& EnabledCameras() {
    static std::vector<Camera*> cameras;
    return cameras;
}

// Half of what is seen at a distance, in the world.
glm::vec2 HalfSize(const Camera& camera, float distance) {
    // At 60 degrees and distance 10 this is tan(30°) * 10, about 5.77. The least distance keeps
    // ToViewport from dividing by zero for a point level with the eye.
    const float half = camera.orthographic
                           ? camera.halfHeight
                           : std::tan(glm::radians(camera.fieldOfView) / 2) * std::max(distance, 1e-6f);
    return {half * camera.Aspect(), half};
}

}

COMPONENT(Camera);

Camera* Camera::Main() {
    // If several are marked, the one enabled first wins.
    const auto& cameras = EnabledCameras();
    const auto main = std::find_if(cameras.begin(), cameras.end(), [](Camera* c) { return c->isMain; });
    return main == cameras.end() ? nullptr : *main;
}

std::vector<Camera*> Camera::All() {
    // A copy, so callers may switch cameras on and off while they go through it. Equal depths stay
    // in the order of enabling.
    std::vector<Camera*> cameras = EnabledCameras();
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](Camera* a, Camera* b) { return a->depth < b->depth; });
    return cameras;
}

void Camera::CopyFrom(const Camera& other) {
    depth = other.depth;
    cullingMask = other.cullingMask;
    clear = other.clear;
    background = other.background;
    orthographic = other.orthographic;
    fieldOfView = other.fieldOfView;
    halfHeight = other.halfHeight;
    nearest = other.nearest;
    farthest = other.farthest;
    imagePasses = other.imagePasses;
    // Both cameras then draw into the same texture. Loose meshes and the replacement shader stay
    // with the other one.
    target = other.target;
}

int Camera::PixelWidth() const { return target ? target->Width() : Device::ScreenWidth(); }
int Camera::PixelHeight() const { return target ? target->Height() : Device::ScreenHeight(); }

glm::vec3 Camera::ToViewport(const glm::vec3& world) const {
    const SceneObject& object = Object();
    // Into the camera's own axes, leaving out its scale as View does.
    const glm::vec3 seen = glm::inverse(object.WorldRotation()) * (world - object.WorldPosition());
    // Behind the camera a picture stands on its head.
    const float side = seen.z < 0 && !orthographic ? -1.0f : 1.0f;
    const glm::vec2 half = HalfSize(*this, std::abs(seen.z)) * side;
    return {0.5f + 0.5f * seen.x / half.x, 0.5f + 0.5f * seen.y / half.y, seen.z};
}

glm::vec3 Camera::ToScreen(const glm::vec3& world) const {
    return ToViewport(world) * glm::vec3(PixelWidth(), PixelHeight(), 1);
}

glm::vec3 Camera::ToWorld(const glm::vec2& screen, float z) const {
    const SceneObject& object = Object();
    // From pixels to -1..1 around the middle: on a width of 800, pixel 600 becomes 0.5.
    const glm::vec2 fromCenter = screen / glm::vec2(PixelWidth(), PixelHeight()) * 2.0f - 1.0f;
    const float distance = orthographic ? 0 : z;
    // In perspective the half size at distance 1 is multiplied by z with its sign, so points
    // behind turn over just as in ToViewport.
    const glm::vec2 half = orthographic ? HalfSize(*this, 0) : HalfSize(*this, 1) * distance;
    return object.WorldPosition() + object.WorldRotation() * glm::vec3(fromCenter * half, z);
}

Platform::Ray Camera::Ray(const glm::vec2& screen) const {
    // Two points under the same pixel, one unit apart in depth, give the direction in either
    // projection; orthographic rays come out parallel.
    const glm::vec3 from = ToWorld(screen, nearest);
    return {from, glm::normalize(ToWorld(screen, nearest + 1) - from)};
}

Platform::View Camera::View() const {
    const SceneObject& object = Object();
    const glm::vec3 eye = object.WorldPosition();
    const glm::quat rotation = object.WorldRotation();
    // Without the object's scale.
    const glm::mat4 toCamera = glm::mat4_cast(glm::inverse(rotation)) * glm::translate(glm::mat4(1), -eye);
    const float wide = halfHeight * Aspect();
    const glm::mat4 projection =
        orthographic ? glm::orthoLH_NO(-wide, wide, -halfHeight, halfHeight, nearest, farthest)
                     : glm::perspectiveLH_NO(glm::radians(fieldOfView), Aspect(), nearest, farthest);
    return {projection * toCamera, eye, rotation * glm::vec3(0, 0, 1)};
}

void Camera::RenderOnce() {
    // Declared first, so it lasts until the pass is done. PrepareAll must come before the pass is
    // made, since making it already tests bounds against the view.
    const Graphics::SinglePicture whole;
    CameraPass::PrepareAll();
    CameraPass(*this).Draw();
}

void Camera::DrawMesh(std::shared_ptr<Mesh> mesh, const glm::mat4& place,
                      std::shared_ptr<const Material> material, int layer, int subMesh) {
    // The first call in a frame drops the meshes of an earlier one, even if its own mesh is null.
    // Without such a call they stay in the list, but CameraPass skips them because the frame
    // differs.
    if (std::exchange(_meshesFrame, Clock::Frame()) != Clock::Frame()) _meshes.clear();
    if (mesh) _meshes.push_back({std::move(mesh), std::move(material), place, layer, subMesh});
}

void Camera::SetReplacement(std::shared_ptr<const Shader> shader, std::string tag) {
    // Null brings back the usual drawing.
    _replacement = std::move(shader);
    _replacementTag = std::move(tag);
}

void Camera::OnEnabled() { EnabledCameras().push_back(this); }
void Camera::OnDisabled() { std::erase(EnabledCameras(), this); }

}
