/*
 * Collects property and keyword changes during the frame and applies them together in
 * ManagedLateUpdate. The controllers at the end translate hit colour, outline and overlay into
 * such changes and touch no renderer themselves. Properties go to the renderers as a block,
 * keywords to the materials gathered in OnCreated.
 */
#include "world/views/materials/MaterialPropertyOverrides.h"

#include "foundation/RendererExtensions.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/materials/Uniforms.h"

namespace World {

COMPONENT(MaterialPropertyOverrides);
COMPONENT(HitColorController);
COMPONENT(OutlineController);
COMPONENT(MaterialOverlayController);

void MaterialPropertyOverrides::OnCreated() {
    _renderers = RefsOf(Object().GetAllBelow<Renderer>());
    // Taken once, so a material assigned to a renderer later gets no keywords from here. One that
    // several renderers share is listed repeatedly, which only repeats the same switch.
    for (const Ref<Renderer>& renderer : _renderers)
        std::ranges::copy(renderer->SharedMaterials, std::back_inserter(_materials));
}

void MaterialPropertyOverrides::EnableKeywords(Keywords keywords) {
    for (const std::string_view keyword : keywords) EnableKeyword(keyword);
}

void MaterialPropertyOverrides::DisableKeywords(Keywords keywords) {
    for (const std::string_view keyword : keywords) DisableKeyword(keyword);
}

void MaterialPropertyOverrides::EnableKeyword(std::string_view keyword, Keywords keywords) {
    // If the keyword is not among them, all of them are switched off.
    for (const std::string_view one : keywords)
        _keywordOperations.push_back({std::string(one), one == keyword});
}

void MaterialPropertyOverrides::ManagedLateUpdate() {
    // A frame without new properties skips this, and the renderers keep the block they have.
    if (std::exchange(_hasPendingProperties, false) && !_renderers.empty()) {
        Foundation::SetMaterialProperties(_renderers, _propertyBlock);
        _propertyBlock.Clear();
    }
    // Applied in the order of the calls, so the last one for a keyword wins: enabled and then
    // disabled in one frame ends as off.
    for (const KeywordOperation& operation : _keywordOperations) {
        for (const Asset<Material>& material : _materials) {
            if (material) material->SetKeyword(operation.Keyword, operation.Enabled);
        }
    }
    _keywordOperations.clear();
}

void HitColorController::SetColor(const Color& color) { _overrides->SetColor(Uniforms::HitColor, color); }

void OutlineController::SetOutline(const Color& color, float thickness) {
    _overrides->SetColor(Uniforms::OutlineColor, color);
    _overrides->SetFloat(Uniforms::OutlineThickness, thickness);
}

void MaterialOverlayController::EnableOverlay(const OverlayConfig& config) {
    _overrides->SetColor(Uniforms::OverlayColor, config.Color);
    _overrides->SetTexture(Uniforms::OverlayTex, config.Texture);
    _overrides->SetVector(Uniforms::OverlaySpeed, config.Speed);
    _overrides->SetFloat(Uniforms::OverlayScale, config.Scale);
    // Animated without modulating gives index 2, AnimatedOverlay; both together give 3,
    // AnimatedOverlayMod. The other three are switched off, so a change of config leaves no second
    // variant on.
    _overrides->EnableKeyword(Keywords::All[2 * config.Animated + config.Modulate], Keywords::All);
}

// Switches only the keywords; the overlay's colour and texture are not reset.
void MaterialOverlayController::DisableOverlay() { _overrides->DisableKeywords(Keywords::All); }

}
