/*
 * Hangs a second camera below the object of the first, copied from it but drawing with the x-ray
 * shader. Its object is shared through a static reference, and SetColor does nothing while that is
 * empty.
 */
#include "world/camera/XRayCamera.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/scene/ComponentFields.h"

namespace World {

using namespace Platform;

COMPONENT(XRayCamera);

namespace {

constexpr const char* ObjectName = "X Ray Camera";

// There is one for all.
Ref<SceneObject> s_xRayObject;

}

void XRayCamera::OnStart() {
    const auto* const own = Object().Get<Camera>();
    if (!own) return;
    if (!s_xRayObject) s_xRayObject = Object().ChildByName(ObjectName);
    if (!s_xRayObject) {
        s_xRayObject = Create(ObjectName);
        s_xRayObject->AttachAt(Object());
    }
    auto* camera = s_xRayObject->Get<Camera>();
    if (!camera) camera = s_xRayObject->Add<Camera>();
    camera->CopyFrom(*own);
    // These settings must follow CopyFrom, which would overwrite them. Without clearing, and at a
    // depth one higher, it draws over the first camera's picture.
    camera->clear = CameraClear::Nothing;
    camera->depth = own->depth + 1;
    camera->SetReplacement(Shader::Find(ShaderName), "XRay");
    SetColor();
}

void XRayCamera::SetColor() const {
    if (s_xRayObject) Graphics::SetGlobalColor("_XRayColor", color);
}

void XRayCamera::OnDestroyed() { Destroy(std::exchange(s_xRayObject, {})); }

}
