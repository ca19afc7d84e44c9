#pragma once

#include <string_view>
#include <vector>

#include "platform/core/Event.h"
#include "platform/drawing/Camera.h"

namespace World {

using namespace Platform;

// A camera of the field with those below it. While it is switched on it hears the player's gestures.
class CameraBase : public Component {
  public:
    static constexpr const char* HUDCamera = "HUDCamera";

    Camera* EngineCamera() const { return _engineCamera.Get(); }
    Camera* GetChildCamera(std::string_view name) const;
    // Nothing uses it yet.
    void SetEngineCameraEnable(bool enabled);

    float FieldOfView() const { return _engineCamera->fieldOfView; }
    void SetFieldOfView(float degrees) { _engineCamera->fieldOfView = degrees; }
    // Nothing uses it yet.
    glm::vec3 LookDirection() const;
    Ray ScreenPointToRay(const glm::vec2& point) const { return _engineCamera->Ray(point); }
    // From 0 to 1 over the screen; z is the distance in front.
    glm::vec3 WorldToUIPosition(const glm::vec3& position) const {
        return _engineCamera->ToViewport(position);
    }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _gestures.clear(); }

  protected:
    virtual void OnPointerDown(glm::vec2) {}
    virtual void OnSingleTap(glm::vec2) {}
    virtual void OnFlick(glm::vec2) {}
    virtual void OnPinch(float) {}
    virtual void OnBeginDrag() {}
    virtual void OnDrag(glm::vec2) {}
    virtual void OnEndDrag() {}

    // All that see with it, its own camera among them.
    std::vector<Ref<Camera>> _childrenCamera;

  private:
    Ref<Camera> _engineCamera;
    std::vector<Subscription> _gestures;
};

}
