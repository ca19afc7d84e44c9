/*
 * Turns meshes into draw calls and tells where they stand in the world. PartCount is zero without
 * a mesh, which is what lets Draw use the mesh unchecked. A skinned mesh also needs Prepare before
 * Draw: it stores the bone matrices and keeps their place in _matrices, by which Draw finds them
 * again.
 */
#include "platform/drawing/MeshRenderer.h"

#include <algorithm>
#include <glm/gtc/matrix_access.hpp>

#include "platform/drawing/BoneMatrices.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

namespace {

// A mesh without materials is still to be seen.
int PartsOf(const Asset<Mesh>& mesh) { return mesh ? int(mesh->SubMeshes.size()) : 0; }

// The smallest upright box around the turned one: each world axis sums what the three local axes
// reach along it. Half sizes of 1, turned by 45 degrees about y, reach 1.41 in x and z.
Bounds3 InWorld(const Bounds3& local, const glm::mat4& world) {
    Bounds3 bounds;
    bounds.Center = world * glm::vec4(local.Center, 1);
    for (int axis = 0; axis < 3; ++axis)
        bounds.Extents += glm::abs(glm::vec3(world[axis])) * local.Extents[axis];
    return bounds;
}

}

COMPONENT(MeshRenderer);
COMPONENT(SkinnedMeshRenderer);

Bounds3 MeshRenderer::WorldBounds() const {
    return mesh ? InWorld(mesh->Bounds, Object().WorldMatrix()) : Bounds3(Object().WorldPosition(), {});
}

int MeshRenderer::PartCount() const { return PartsOf(mesh); }

void MeshRenderer::Draw(int part, CameraPass& pass) {
    pass.Draw(*mesh, part, *PartLook(part), Block(), Object().WorldMatrix());
}

Bounds3 SkinnedMeshRenderer::WorldBounds() const {
    if (!mesh) return {Object().WorldPosition(), {}};
    // A pose reaches further than the body at rest, but not below its feet.
    Bounds3 bounds = mesh->Bounds;
    // The lower side stays put: a box from 0 to 2 becomes one from 0 to 3.
    bounds.Center.y += bounds.Extents.y * 0.5f;
    bounds.Extents *= glm::vec3(2, 1.5f, 2);
    return InWorld(bounds, Object().WorldMatrix());
}

int SkinnedMeshRenderer::PartCount() const { return PartsOf(mesh); }

void SkinnedMeshRenderer::Prepare() {
    if (!mesh || !mesh->IsSkinned()) return;
    const size_t count = std::min(mesh->BindPoses.size(), size_t(Mesh::MostBones));
    BoneMatrices::Rows* const rows = BoneMatrices::Add(count, _matrices);
    for (size_t i = 0; i < count; ++i) {
        const SceneObject* const bone = i < bones.size() ? bones[i].Get() : nullptr;
        // The bind pose takes a vertex into its bone's space, the bone's matrix from there into
        // the world.
        const glm::mat4 matrix = (bone ? *bone : Object()).WorldMatrix() * mesh->BindPoses[i];
        // The last row of such a matrix is 0, 0, 0, 1 and is left out.
        rows[i] = {glm::row(matrix, 0), glm::row(matrix, 1), glm::row(matrix, 2)};
    }
}

void SkinnedMeshRenderer::Draw(int part, CameraPass& pass) {
    const bool skinned = mesh->IsSkinned();
    if (skinned) BoneMatrices::Use(_matrices);
    pass.Draw(*mesh, part, *PartLook(part), Block(), Object().WorldMatrix(), skinned);
}

}
