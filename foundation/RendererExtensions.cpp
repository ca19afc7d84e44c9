/*
 * Collects the renderers of an object and hands a property block to a list of them. The search
 * with a test builds on the plain one, so it too looks below the object only where the object has
 * no renderer of its own.
 */
#include "foundation/RendererExtensions.h"

#include <algorithm>
#include <ranges>

#include "platform/drawing/materials/Material.h"
#include "platform/scene/SceneObject.h"

namespace Foundation::inline Extensions {

std::vector<Renderer*> GetRenderers(const SceneObject& object) {
    std::vector<Renderer*> renderers = object.GetAll<Renderer>();
    return renderers.empty() ? object.GetAllBelow<Renderer>() : renderers;
}

std::vector<Renderer*> GetRenderers(const SceneObject& object,
                                    const std::function<bool(const Material&)>& predicate) {
    std::vector<Renderer*> passing;
    // Renderers A, B, C are tested as C, B, A. The view takes over the temporary vector, which
    // therefore lives as long as the loop.
    for (Renderer* renderer : GetRenderers(object) | std::views::reverse) {
        // An empty material slot counts as failing, so the test is not called with nothing.
        const auto passes = [&](const Asset<Material>& material) { return material && predicate(*material); };
        if (std::ranges::any_of(renderer->SharedMaterials, passes)) passing.push_back(renderer);
    }
    return passing;
}

void SetMaterialProperties(const std::vector<Ref<Renderer>>& renderers, const PropertyBlock& block,
                           bool onlyVisible) {
    for (const auto& renderer : renderers) {
        if (renderer && (!onlyVisible || renderer->IsVisible())) renderer->SetBlock(block);
    }
}

}
