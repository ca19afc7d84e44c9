/*
 * While enabled, adds a material of its own to the image passes of the camera on the same object.
 * The fields are written into it at each late update, so changes to them show while it runs.
 */
#include "data/util/ColorShiftEffect.h"

#include "platform/core/Id.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"

namespace Data {

COMPONENT(ColorShiftEffect);

void ColorShiftEffect::OnEnabled() {
    _look = std::make_shared<Material>(Shader::Find("Hidden/Tovanel/Internal-ColorShift"));
    _camera = Object().Get<Camera>();
    if (_camera) _camera->imagePasses.emplace_back(_look);
    // Fills the new material now, so that it need not wait for the first late update.
    OnLateUpdate();
}

void ColorShiftEffect::OnLateUpdate() {
    static const int32_t s_color = Id("_ColorShiftColor"), s_control = Id("_ColorShiftControl");
    _look->SetColor(s_color, colorShiftColor);
    _look->SetVector(s_control, {colorShiftControl, 0});
}

void ColorShiftEffect::OnDisabled() {
    if (_camera) std::erase(_camera->imagePasses, Asset<Material>(_look));
}

}
