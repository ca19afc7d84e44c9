#pragma once

#include <array>
#include <optional>

#include "platform/core/Bounds.h"
#include "world/camera/CameraBase.h"
#include "world/camera/MotionMasters.h"

namespace Platform {
class NavigationAgent;
}

namespace World {

class ICameraRails;
class LegacyUnit;

enum class BoundsEdge { None = 0, Top = 2, Bottom = 4, Left = 8, Right = 16, AllEdge = 30 };
constexpr bool operator&(BoundsEdge a, BoundsEdge b) { return int(a) & int(b); }

// The camera of the field. It follows one unit on the area's rails, lets the player pan and zoom, and comes
// back by itself. Its direction is that of its object and never changes.
class ThirdPersonCamera final : public CameraBase {
  public:
    // Boxes in the middle of the screen, as parts of it: in the first the target counts as visible, in the
    // second it is kept.
    glm::vec2 insets{1, 1}, homingInset{0, 0};
    // How far the world moves for a pixel.
    float dragSensitive = 0.05f, flickSensitive = 0.1f;
    float homingSpeed = 0.1f;
    float autoHomingStartTime = 1;
    float maxFlickSpeed = 5;
    glm::vec2 fieldOfViewRange{43, 73};
    float initialZoom = 0.25f, zoomSensitive = 0.5f;
    // From the target to the camera.
    glm::vec3 lookAtOffset{0};
    FIELDS(insets, homingInset, dragSensitive, flickSensitive, homingSpeed, autoHomingStartTime,
           maxFlickSpeed, fieldOfViewRange, initialZoom, zoomSensitive, lookAtOffset);

    // Without a target the camera stands still.
    NavigationAgent* TargetAgent() const;
    void SetTargetAgent(NavigationAgent* agent);
    LegacyUnit* TargetUnit() const;
    bool IsTargetAgentVisible() const;
    std::optional<Bounds3> CalculateTargetAgentBounds() const;
    // Where a box sticks out of the middle of the screen.
    BoundsEdge EdgesOutsideInset(const Bounds3& box, const glm::vec2& inset) const;

    MotionType Motion() const { return _motion; }
    void ChangeMotion(MotionType type);
    void ForceFocusTargetObject() { ChangeMotion(MotionType::ForceFocus); }
    void ForceBackToTargetObject() { ChangeMotion(MotionType::ForceHome); }

    // From 0, the widest view, to 1.
    float Zoom() const { return _zoom; }
    void SetZoom(float zoom);
    void AdjustZoom(float scale);
    float MinFieldOfView() const { return fieldOfViewRange.x; }
    float MaxFieldOfView() const { return fieldOfViewRange.y; }
    Event<> OnUpdateFieldOfView;

    // Where the camera stands, but for the shake.
    const glm::vec3& LookAtPosition() const { return _lookAtPosition; }
    void SetLookAtPosition(const glm::vec3& position);
    void SetShakeOffset(const glm::vec3& offset);

    // Those of the present area, once it has some.
    ICameraRails* Rails();
    void UpdateRailsData();

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateUpdate() override;

  private:
    void OnPointerDown(glm::vec2 position) override { Master().OnPointerDown(position); }
    void OnSingleTap(glm::vec2 position) override { Master().OnSingleTap(position); }
    void OnFlick(glm::vec2 vector) override { Master().OnFlick(vector); }
    void OnPinch(float scale) override { Master().OnPinch(scale); }
    void OnBeginDrag() override { Master().OnBeginDrag(); }
    void OnDrag(glm::vec2 delta) override { Master().OnDrag(delta); }
    void OnEndDrag() override { Master().OnEndDrag(); }

    IMotionMaster& Master() const { return *_motionMasters[size_t(_motion)]; }
    void UpdateZoomOffset(bool force);

    Ref<NavigationAgent> _targetAgent;
    ICameraRails* _rails = nullptr;
    Life _railsLife;
    std::array<std::unique_ptr<IMotionMaster>, 5> _motionMasters;
    MotionType _motion = MotionType::ForceFocus;
    glm::vec3 _lookAtPosition{0}, _shakeOffset{0};
    float _zoom = 0;
    bool _isDirty = false;
};

}
