/*
 * Switches the renderers below its object off while the camera is within toggleDistance, and on
 * again beyond it.
 */
#include "world/views/DistanceToggle.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Renderer.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "world/camera/CameraBase.h"

namespace World {

COMPONENT(DistanceToggle);

void DistanceToggle::OnCreated() {
    if (const CameraBase* camera = Find<CameraBase>()) _targetCamera = camera->EngineCamera();
    // Gathered once, so renderers added below later are not switched.
    _renderers = RefsOf(Object().GetAllBelow<Renderer>());
}

void DistanceToggle::OnUpdate() {
    if (!_targetCamera) return;
    const float distance = glm::distance(Object().WorldPosition(), _targetCamera->Object().WorldPosition());
    const bool visible = distance > toggleDistance;
    // Renderers are touched only when the answer changes. With a toggleDistance of 5, a distance
    // of exactly 5 hides them.
    if (std::exchange(_visible, visible) == visible) return;
    for (const Ref<Renderer>& renderer : _renderers) {
        if (renderer) renderer->SetEnabled(visible);
    }
}

}
