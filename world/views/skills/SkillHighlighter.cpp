/*
 * Swaps part of the main camera's view for a textured mesh for a limited time, then gives the view
 * back. Run sets the texture and starts Highlight in the routine slot; Highlight changes both
 * cameras, waits, and leaves the undoing to a scope guard. OnStart has to find the cameras first,
 * since Run does nothing without them.
 */
#include "world/views/skills/SkillHighlighter.h"

#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(SkillHighlighter);

namespace {

Ref<SkillHighlighter> s_instance;

}

SkillHighlighter* SkillHighlighter::Get() { return s_instance.Get(); }

void SkillHighlighter::OnCreated() { s_instance = this; }

void SkillHighlighter::OnStart() {
    _mainCamera = Camera::Main();
    _highlighterCamera = Object().Get<Camera>();
    _renderer = Object().GetBelow<MeshRenderer>();
}

void SkillHighlighter::SetTexture(std::shared_ptr<Texture> texture) {
    if (_renderer && !_renderer->SharedMaterials.empty())
        _renderer->SharedMaterials[0]->SetMainTexture(std::move(texture));
}

void SkillHighlighter::Run(float duration, std::shared_ptr<Texture> texture) {
    if (IsNearly(duration, 0) || !_mainCamera || !_highlighterCamera) return;
    SetTexture(std::move(texture));
    _highlight.Start(*this, Highlight(duration));
}

Routine<> SkillHighlighter::Highlight(float duration) {
    // Made before the cameras are touched, so that the mask it keeps is the untouched one. It
    // holds its own references and tests them, because either camera may be gone when it runs.
    const GiveBack restore([main = _mainCamera, own = _highlighterCamera, mask = _mainCamera->cullingMask] {
        Log::Info("SkillHighlighter.Disable()");
        if (own) own->SetEnabled(false);
        if (!main) return;
        main->cullingMask = mask;
        main->clear = CameraClear::Color;
    });
    _mainCamera->cullingMask &= RenderCameraMask;
    _mainCamera->clear = CameraClear::Depth;
    _highlighterCamera->SetEnabled(true);
    co_await Seconds(duration);
}

}
