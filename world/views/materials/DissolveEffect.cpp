/*
 * Starts and ends a dissolve on the renderers of a model, particles left out. Enabling switches
 * the shader keyword on and then writes the properties, with the present time as the start.
 * Enabling again restarts the dissolve but leaves the keyword alone.
 */
#include "world/views/materials/DissolveEffect.h"

#include "foundation/RendererExtensions.h"
#include "platform/animation/ParticleRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/materials/MaterialProperties.h"
#include "world/views/materials/Uniforms.h"

namespace World {

COMPONENT(DissolveEffect);

void DissolveEffect::OnCreated() {
    _renderers = RefsOf(Object().GetAllBelow<Renderer>());
    std::erase_if(_renderers,
                  [](const Ref<Renderer>& renderer) { return bool(renderer.As<ParticleRenderer>()); });
}

void DissolveEffect::EnableDissolve() {
    SetDissolving(true);
    PropertyBlock block;
    Dissolve{texture.Shared(), scale, color, cutoff, speed}.WriteTo(block);
    Foundation::SetMaterialProperties(_renderers, block);
}

void DissolveEffect::SetDissolving(bool on) {
    if (std::exchange(_isDissolving, on) == on) return;
    for (const Ref<Renderer>& renderer : _renderers) {
        // The shared list is tested first, so nothing is copied for an empty slot. The keyword
        // goes to the renderer's own copy, and other users of the material keep their look.
        if (renderer && !renderer->SharedMaterials.empty() && renderer->SharedMaterials.front())
            renderer->OwnMaterials().front()->SetKeyword(Uniforms::DissolveKeyword, on);
    }
}

}
