#pragma once

#include <glm/vec2.hpp>
#include <memory>

namespace World {

class ThirdPersonCamera;

// Follow: keeps its distance from the target. Free: the player drags and flicks. Home: slides back until the
// target is in view. ForceFocus: cuts to the target. ForceHome: glides all the way back to it.
enum class MotionType { Follow, Free, Home, ForceFocus, ForceHome };

// Moves the camera in one of these ways, and hands over to the next.
class IMotionMaster {
  public:
    static std::unique_ptr<IMotionMaster> Make(MotionType type, ThirdPersonCamera& camera);
    virtual ~IMotionMaster() = default;

    virtual void OnEnable() {}
    // Called while the camera has a target and rails.
    virtual void OnLateUpdate() = 0;

    virtual void OnPointerDown(glm::vec2) {}
    virtual void OnSingleTap(glm::vec2) {}
    virtual void OnFlick(glm::vec2) {}
    virtual void OnPinch(float) {}
    virtual void OnBeginDrag() {}
    virtual void OnDrag(glm::vec2) {}
    virtual void OnEndDrag() {}
};

}
