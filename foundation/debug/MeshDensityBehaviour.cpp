/*
 * Paints meshes by triangle size and puts everything back afterwards. Enabling first saves the
 * vertex colours and materials of the renderers below the object and gives them one shared
 * material, then Paint writes new colours scaled to the largest size in all those meshes.
 * Disabling restores what was saved.
 */
#include "foundation/debug/MeshDensityBehaviour.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"

namespace Foundation {

COMPONENT(MeshDensityBehaviour);

namespace {

const Shader::Register s_density({
    .Name = MeshDensityBehaviour::ShaderName,
    .Passes = {{"void main() { o_Color = v_Color; }"}},
});

// For each vertex twice the mean area of its triangles; 0 where it has none.
std::vector<float> TriangleSizes(const Mesh& mesh) {
    std::vector<float> sizes(mesh.Vertices.size());
    std::vector<int> uses(sizes.size());
    for (const std::vector<int32_t>& indices : mesh.SubMeshes) {
        for (size_t first = 0; first + 3 <= indices.size(); first += 3) {
            // The checked access throws for an index outside the vertices, before the unchecked
            // writes below use it.
            const auto corner = [&](size_t i) { return mesh.Vertices.at(size_t(indices[first + i])); };
            // The cross product of two edges is as long as twice the triangle's area.
            const float size = glm::length(glm::cross(corner(0) - corner(1), corner(0) - corner(2)));
            for (const int32_t vertex : std::span(indices).subspan(first, 3)) {
                sizes[size_t(vertex)] += size;
                ++uses[size_t(vertex)];
            }
        }
    }
    // Dividing by at least 1 leaves an unused vertex at 0 instead of 0/0.
    for (size_t i = 0; i < sizes.size(); ++i) sizes[i] /= float(std::max(uses[i], 1));
    return sizes;
}

}

void MeshDensityBehaviour::OnEnabled() {
    const Asset<Material> material(std::make_shared<Material>(Shader::Find(ShaderName), "MeshDensity"));
    for (auto* renderer : Object().GetAllBelow<MeshRenderer>()) Cache(*renderer, renderer->mesh, material);
    for (auto* renderer : Object().GetAllBelow<SkinnedMeshRenderer>())
        Cache(*renderer, renderer->mesh, material);
    Paint();
}

void MeshDensityBehaviour::Cache(Renderer& renderer, const Asset<Mesh>& mesh,
                                 const Asset<Material>& material) {
    // All saving comes before any painting, so a mesh shared by two renderers is saved twice with
    // the same initial colours.
    if (mesh && !mesh->Vertices.empty()) _cachedMeshes.push_back({mesh, mesh->Colors});
    _cachedRenderers.push_back({&renderer, renderer.SharedMaterials});
    std::ranges::fill(renderer.SharedMaterials, material);
}

void MeshDensityBehaviour::Paint() {
    std::vector<std::vector<float>> sizes;
    // The smallest positive normal float, not 0, so that meshes without any area don't divide by
    // zero.
    float largest = std::numeric_limits<float>::min();
    for (const CachedMesh& cached : _cachedMeshes)
        largest = std::max(largest, std::ranges::max(sizes.emplace_back(TriangleSizes(*cached.Painted))));

    for (size_t i = 0; i < sizes.size(); ++i) {
        Mesh& mesh = *_cachedMeshes[i].Painted;
        mesh.Colors.clear();
        // Sizes 2 and 8, with 8 the largest, give a red of 0.25 and 1.
        for (const float size : sizes[i]) mesh.Colors.push_back(Color{size / largest, 0, 0, 1});
        mesh.Upload();
        Log::Info(Format("Min 2 {0}", std::ranges::min(sizes[i]) / largest));
    }
}

void MeshDensityBehaviour::OnDisabled() {
    // The exchange empties the list, so disabling again restores nothing twice.
    for (CachedRenderer& cached : std::exchange(_cachedRenderers, {})) {
        if (cached.Dressed) cached.Dressed->SharedMaterials = std::move(cached.InitialMaterials);
    }
    for (CachedMesh& cached : std::exchange(_cachedMeshes, {})) {
        cached.Painted->Colors = std::move(cached.InitialColors);
        cached.Painted->Upload();
    }
}

}
