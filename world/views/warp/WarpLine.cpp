/*
 * Draws copies of one square mesh in a row, every frame, straight through a camera.
 * SetPositionAndSize works out the places, OnStart builds the mesh and picks the camera, and
 * OnLateUpdate makes one draw call per place. Until places are set, nothing is drawn.
 */
#include "world/views/warp/WarpLine.h"

#include <glm/gtc/matrix_transform.hpp>

#include "platform/core/VectorRules.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

COMPONENT(WarpLine);

namespace {

// The size comes from the server.
constexpr int32_t MostSteps = 4096;

}

void WarpLine::OnStart() {
    const ThirdPersonCamera* const camera = Find<ThirdPersonCamera>();
    _targetCamera = camera && camera->EngineCamera() ? camera->EngineCamera() : Camera::Main();

    const float half = scale / 2;
    _mesh = std::make_shared<Mesh>();
    _mesh->Vertices = {{-half, half, 0}, {half, half, 0}, {half, -half, 0}, {-half, -half, 0}};
    _mesh->TexCoords = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    _mesh->SubMeshes = {{0, 1, 2, 0, 2, 3}};
    _mesh->RecalculateBounds();
    _mesh->Upload();
}

// With spacingX 0.5, a size of (3, 1) centred at x 10 gives 6 steps, so 7 places from x 8.5 to
// 11.5. Equal sides run along z.
void WarpLine::SetPositionAndSize(const glm::vec3& position, const glm::vec2& size) {
    const bool runsAlongX = size.x > size.y;
    const glm::vec3 extent = runsAlongX ? glm::vec3(size.x, 0, 0) : glm::vec3(0, 0, -size.y);
    const float spacing = runsAlongX ? spacingX : spacingY;
    const int32_t steps =
        spacing > 0 ? Clamp(ToInt(RoundEven(glm::length(extent) / spacing)), 0, MostSteps) : 0;
    // All places begin at the starting end, so zero steps leave one light there and the loop never
    // divides by zero.
    _places.assign(size_t(steps) + 1, position - extent / 2.0f);
    for (int32_t i = 1; i <= steps; ++i) _places[size_t(i)] += extent * (float(i) / float(steps));
}

void WarpLine::OnLateUpdate() {
    if (!_targetCamera || !material) return;
    for (const glm::vec3& place : _places)
        _targetCamera->DrawMesh(_mesh, glm::translate(glm::mat4(1), place), material.Shared());
}

}
