/*
 * Joins a field camera to the cameras below it and to the player's gestures. OnCreated gathers the
 * cameras once, and OnEnabled binds the virtual handlers to the gesture events, so a derived class
 * just overrides those it needs. The subscriptions live in _gestures and end when OnDisabled
 * clears it. A derived class with its own OnCreated or OnEnabled has to call these too.
 */
#include "world/camera/CameraBase.h"

#include "platform/scene/SceneObject.h"
#include "ui/framework/GestureRecognizer.h"

namespace World {

void CameraBase::OnCreated() {
    _engineCamera = Object().Get<Camera>();
    // Cameras added below later are not in this list.
    for (Camera* camera : Object().GetAllBelow<Camera>()) _childrenCamera.emplace_back(camera);
}

void CameraBase::OnEnabled() {
    using Gestures = Tovanel::UI::GestureRecognizer;
    _gestures.push_back(Gestures::OnPointerDown.Add(Bind<&CameraBase::OnPointerDown>(this)));
    _gestures.push_back(Gestures::OnSingleTap.Add(Bind<&CameraBase::OnSingleTap>(this)));
    _gestures.push_back(Gestures::OnFlick.Add(Bind<&CameraBase::OnFlick>(this)));
    _gestures.push_back(Gestures::OnPinch.Add(Bind<&CameraBase::OnPinch>(this)));
    _gestures.push_back(Gestures::OnBeginDrag.Add(Bind<&CameraBase::OnBeginDrag>(this)));
    _gestures.push_back(Gestures::OnDrag.Add(Bind<&CameraBase::OnDrag>(this)));
    _gestures.push_back(Gestures::OnEndDrag.Add(Bind<&CameraBase::OnEndDrag>(this)));
}

Camera* CameraBase::GetChildCamera(std::string_view name) const {
    for (const Ref<Camera>& camera : _childrenCamera) {
        // The name must match exactly and the first match wins; without one the caller gets null.
        if (camera && camera->Object().Name() == name) return camera.Get();
    }
    return nullptr;
}

void CameraBase::SetEngineCameraEnable(bool enabled) {
    if (!_engineCamera) return;
    for (const Ref<Camera>& camera : _childrenCamera) {
        if (camera) camera->SetEnabled(enabled);
    }
}

glm::vec3 CameraBase::LookDirection() const { return Object().Forward(); }

}
