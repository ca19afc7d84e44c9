/*
 * Keeps a camera on its target by handing input and late updates to the motion master of the
 * present mode. The setters only store look-at position, shake and zoom; OnLateUpdate then lets
 * the master act, passes the zoom on as a field of view, and writes the position if something
 * marked it dirty. Rails and a target must both be there, or the whole update is left out.
 */
#include "world/camera/ThirdPersonCamera.h"

#include "foundation/ServiceRegistry.h"
#include "platform/core/VectorRules.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "world/camera/CameraRails.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// The field is laid out for 9 to 16. A taller screen sees more above and below, and no less to the sides,
// where the foes stand.
float FittedToScreen(float fieldOfView) {
    // On 1080 by 2400 this is 21600 / 17280 = 1.25. The tangent of the half angle grows by it, not
    // the angle itself, so 60 degrees become about 71.6.
    const float taller = float(9 * Device::ScreenHeight()) / float(16 * Device::ScreenWidth());
    if (taller <= 1) return fieldOfView;
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView) / 2) * taller));
}

}

COMPONENT(ThirdPersonCamera);

void ThirdPersonCamera::OnCreated() {
    CameraBase::OnCreated();
    for (size_t i = 0; i < _motionMasters.size(); ++i)
        _motionMasters[i] = IMotionMaster::Make(MotionType(i), *this);
    SetZoom(initialZoom);
    // Comes last, since it calls OnEnable on a master, which must have been made by then.
    ChangeMotion(MotionType::ForceFocus);
}

void ThirdPersonCamera::OnEnabled() {
    CameraBase::OnEnabled();
    UpdateZoomOffset(true);
}

void ThirdPersonCamera::OnLateUpdate() {
    // A change made meanwhile stays marked as dirty, and is written once both are there.
    if (!Rails() || !_targetAgent) return;
    Master().OnLateUpdate();
    UpdateZoomOffset(false);
    if (std::exchange(_isDirty, false)) Object().SetWorldPosition(_lookAtPosition + _shakeOffset);
}

NavigationAgent* ThirdPersonCamera::TargetAgent() const { return _targetAgent.Get(); }

void ThirdPersonCamera::SetTargetAgent(NavigationAgent* agent) {
    _targetAgent = agent;
    if (agent && _motion == MotionType::Follow) Master().OnEnable();
}

LegacyUnit* ThirdPersonCamera::TargetUnit() const {
    return _targetAgent ? _targetAgent->Object().GetBelow<LegacyUnit>(Inactive::Include) : nullptr;
}

bool ThirdPersonCamera::IsTargetAgentVisible() const {
    if (!_targetAgent) return false;
    const glm::vec3 place = WorldToUIPosition(_targetAgent->Position());
    return place.z > 0 && std::abs(place.x - 0.5f) < insets.x / 2 && std::abs(place.y - 0.5f) < insets.y / 2;
}

std::optional<Bounds3> ThirdPersonCamera::CalculateTargetAgentBounds() const {
    if (!_targetAgent) return {};
    const float height = _targetAgent->height;
    return Bounds3(_targetAgent->Position() + glm::vec3(0, height / 2, 0),
                   {2 * _targetAgent->radius, height, 0});
}

BoundsEdge ThirdPersonCamera::EdgesOutsideInset(const Bounds3& box, const glm::vec2& inset) const {
    const glm::vec2 middle = WorldToUIPosition(box.Center);
    if (middle == glm::vec2(0.5f)) return BoundsEdge::None;
    // Only the side that is nearer to the screen's edge is looked at.
    const auto outside = [&](int axis, BoundsEdge low, BoundsEdge high) {
        // With an inset of 0.4, a box centred at 0.6 whose right side lies at 0.75 is 0.25 from
        // the middle; that is more than 0.2, so it sticks out to the right.
        const float side = middle[axis] > 0.5f ? 1 : -1;
        glm::vec3 point = box.Center;
        point[axis] += side * box.Extents[axis];
        const bool sticksOut = side * (WorldToUIPosition(point)[axis] - 0.5f) > inset[axis] / 2;
        return int(!sticksOut ? BoundsEdge::None : side > 0 ? high : low);
    };
    return BoundsEdge(outside(0, BoundsEdge::Left, BoundsEdge::Right) |
                      outside(1, BoundsEdge::Bottom, BoundsEdge::Top));
}

void ThirdPersonCamera::ChangeMotion(MotionType type) {
    _motion = type;
    Master().OnEnable();
}

void ThirdPersonCamera::SetZoom(float zoom) { _isDirty |= std::exchange(_zoom, zoom) != zoom; }

// At a sensitivity of 0.5 a scale of 1.2 adds 0.1 to the zoom, and a scale of 1 leaves it.
void ThirdPersonCamera::AdjustZoom(float scale) { SetZoom(Clamp(_zoom - (1 - scale) * zoomSensitive, 0, 1)); }

void ThirdPersonCamera::SetLookAtPosition(const glm::vec3& position) {
    _isDirty |= std::exchange(_lookAtPosition, position) != position;
}

void ThirdPersonCamera::SetShakeOffset(const glm::vec3& offset) {
    _shakeOffset = offset;
    _isDirty = true;
}

ICameraRails* ThirdPersonCamera::Rails() {
    // _rails is a bare pointer, so the life kept with it is asked before each use, and rails that
    // are gone are looked up again.
    if (!_rails || !_railsLife) UpdateRailsData();
    return _rails;
}

void ThirdPersonCamera::UpdateRailsData() {
    _rails = Foundation::ServiceRegistry::GetService<ICameraRails>();
    _railsLife = _rails ? Details::AliveOf(_rails).GetLife() : Life();
}

void ThirdPersonCamera::UpdateZoomOffset(bool force) {
    // Zoom runs against the angle: 0.25 in a range of 43 to 73 gives 65.5 degrees before the
    // fitting.
    const float degrees = FittedToScreen(Lerp(MinFieldOfView(), MaxFieldOfView(), 1 - _zoom));
    // The angle is compared, not _isDirty, so a change of the screen's shape is noticed too.
    if (!force && degrees == FieldOfView()) return;
    // Also those that were made later, as the one for x-rays is.
    for (Camera* camera : Object().GetAllBelow<Camera>(Inactive::Include)) camera->fieldOfView = degrees;
    OnUpdateFieldOfView.RaiseSafely();
}

}
