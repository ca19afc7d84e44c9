/*
 * Puts a pawn, built in code and so independent of loaded models, into the view holder of a unit.
 * The figure's name is the one record of it: showing, asking and removing look for a child of that
 * name, so the unit needs no field for it and a second call to show it does nothing.
 */
#include "world/views/builder/StandIn.h"

#include <numbers>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "world/views/LegacyUnit.h"
#include "world/views/materials/Uniforms.h"

namespace World {

namespace {

constexpr const char* Name = "StandIn";

// The pawn of a board game.
std::shared_ptr<Mesh> MakePawn() {
    // Radius and height.
    constexpr glm::vec2 outline[] = {{0.4f, 0},     {0.15f, 0.7f}, {0.28f, 0.82f}, {0.32f, 1},
                                     {0.24f, 1.2f}, {0.1f, 1.29f}, {0, 1.3f}};
    constexpr int32_t sides = 12;
    const auto mesh = std::make_shared<Mesh>();
    std::vector<int32_t>& triangles = mesh->SubMeshes.emplace_back();
    for (int32_t ring = 0; ring < std::ssize(outline); ++ring) {
        for (int32_t side = 0; side < sides; ++side) {
            const float angle = 2 * std::numbers::pi_v<float> * float(side) / sides;
            const glm::vec2 point = outline[ring];
            mesh->Vertices.emplace_back(point.x * std::cos(angle), point.y, point.x * std::sin(angle));
            // Joins a vertex to its neighbour and to the ring below, and wraps round at the last
            // side: in ring 1, side 11, here is 23 and next is 12, which gives the triangles 11,
            // 23, 12 and 11, 12, 0.
            const int32_t here = ring * sides + side, next = ring * sides + (side + 1) % sides;
            if (ring > 0)
                triangles.insert(triangles.end(),
                                 {here - sides, here, next, here - sides, next, next - sides});
        }
    }
    // Works from the finished triangles, so it comes after the loop.
    mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    mesh->Upload();
    return mesh;
}

}

void ShowStandIn(LegacyUnit& unit) {
    if (!unit.IsValid() || HasStandIn(unit)) return;
    SceneObject* const figure = Create(Name);
    figure->AttachAt(*unit.unitViewHolder);
    auto* const renderer = figure->Add<MeshRenderer>();
    renderer->mesh = MakePawn();
    const auto material = std::make_shared<Material>(Shader::Find("Tovanel/Unit"));
    material->SetColor(Uniforms::OutlineColor, {0.36f, 0.28f, 0.38f, 1});
    material->SetFloat(Uniforms::OutlineThickness, 0.015f);
    renderer->SharedMaterials = {material};
}

// The unit is tested first, because its holder is followed next.
bool HasStandIn(const LegacyUnit& unit) { return unit.IsValid() && unit.unitViewHolder->ChildByName(Name); }

void RemoveStandIn(LegacyUnit& unit) {
    if (unit.IsValid()) Destroy(unit.unitViewHolder->ChildByName(Name));
}

}
