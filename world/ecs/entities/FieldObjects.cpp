/*
 * Builds the camera and the X mark cursor from their templates, and switches the two parts of the
 * camera together.
 */
#include "world/ecs/entities/FieldObjects.h"

#include "platform/drawing/Camera.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

namespace {

class CameraImplementer final : public SceneImplementer, public IThirdPersonCameraComponent {
  public:
    void OnLateUpdate() override {
        // Checked once in the late update, so several moves within a frame make one event.
        if (HasMoved()) OnTransformChanged.Raise();
    }
};
struct CameraDescriptor : Descriptor<CameraNode> {};

class XMarkCursorImplementer final : public SceneImplementer, public IXMarkCursorComponent {};
struct XMarkCursorDescriptor : Descriptor<XMarkCursorNode> {};

}

bool IThirdPersonCameraComponent::IsEnabled() const {
    // Both parts must be on: if either is off, the camera as a whole counts as disabled.
    return ThirdPersonCamera->IsEnabled() && RenderCamera->IsEnabled();
}

void IThirdPersonCameraComponent::SetEnabled(bool enabled) {
    ThirdPersonCamera->SetEnabled(enabled);
    RenderCamera->SetEnabled(enabled);
}

void CameraFactory::Build() {
    // The id 0 marks the camera as something that a world has once.
    BuildView<CameraDescriptor, CameraImplementer>(*Instantiate(Templates().Camera), 0);
}

XMarkCursorNode* XMarkCursorFactory::Build() {
    SceneObject& object = *Instantiate(Templates().XMarkCursor, nullptr, Place::At({0, 0, 0}));
    return BuildView<XMarkCursorDescriptor, XMarkCursorImplementer>(object, 0);
}

}
