/*
 * Moves the field camera by setting its look-at position, in one of five ways. Wanted gives the
 * target's position plus an offset, the rails turn that into a place where the camera may stand,
 * and SetLookAtPosition applies it. The masters share nothing but the camera, so its look-at
 * position is what one leaves to the next. ForceFocus, ForceHome and Home end in Follow, Free ends
 * in Home, and a drag leads from Follow, Home or ForceHome to Free.
 */
#include "world/camera/MotionMasters.h"

#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/navigation/NavigationAgent.h"
#include "world/camera/CameraRails.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

namespace {

float FrameTime() { return float(Clock::GameDelta()); }

class MotionMasterBase : public IMotionMaster {
  public:
    explicit MotionMasterBase(ThirdPersonCamera& camera) : _camera(camera) {}

  protected:
    // OnEnable may run without a target or rails, so a master that needs them there asks this
    // first.
    bool CanMove() const { return _camera.TargetAgent() && _camera.Rails(); }
    NavigationAgent& Agent() const { return Need(_camera.TargetAgent()); }
    ICameraRails& Rails() const { return Need(_camera.Rails()); }
    // Where the camera would stand without rails.
    glm::vec3 Wanted() const { return Agent().Position() + _camera.lookAtOffset; }
    glm::vec3 OnRail(const glm::vec3& position) const {
        return Rails().CalculatePositionOnRail(position).Position;
    }
    // How far the target can go in this frame.
    float Stride() const { return Agent().speed * FrameTime(); }

    ThirdPersonCamera& _camera;
};

class FollowMotionMaster final : public MotionMasterBase {
  public:
    using MotionMasterBase::MotionMasterBase;

    // The camera keeps its present offset from the target, so that the view does not jump.
    void OnEnable() override {
        if (!CanMove()) return;
        // The offset must be taken before Place, which works from it and then cuts it to what the
        // rails gave.
        TakeRoamOffset(_camera.LookAtPosition());
        Place(true);
        _camera.SetLookAtPosition(_onRail.Position);
    }

    void OnLateUpdate() override {
        const BoundsEdge outside =
            _camera.EdgesOutsideInset(*_camera.CalculateTargetAgentBounds(), _camera.homingInset);
        if (outside != BoundsEdge::None) Roam(outside);
        // If the target stands still inside the box, the last place holds and the rails aren't
        // asked. While roaming, the offset stays as asked for; otherwise it is cut to the rail:
        // wanted x 10, offset 3 and a rail ending at 12 leave an offset of 2.
        if (outside != BoundsEdge::None || !Same(Agent().Position(), _oldTargetPosition))
            Place(outside == BoundsEdge::None);
        // Past this line Stride is also the blend factor: speed 3 and a frame of 0.02 s give 0.06,
        // and the clamp stops a long frame at the goal.
        if (Same(_camera.LookAtPosition(), _onRail.Position)) return;
        // Sideways it follows at once; height and depth ease in.
        const glm::vec3 eased = Slerp(_camera.LookAtPosition(), _onRail.Position, Clamp(Stride(), 0, 1));
        _camera.SetLookAtPosition({_onRail.Position.x, eased.y, eased.z});
    }

    void OnBeginDrag() override { _camera.ChangeMotion(MotionType::Free); }
    void OnPinch(float scale) override { _camera.AdjustZoom(scale); }

  private:
    void TakeRoamOffset(const glm::vec3& position) {
        _roamOffset = (position - Wanted()) * glm::vec3(1, 0, 1);
    }

    // Towards the side through which the target has left its box.
    void Roam(BoundsEdge outside) {
        // Depth changes only while it is inside the band last found. With a far edge at 5, a z of
        // 4.9 and a stride of 0.2 ask for 5.1, and the next frame adds nothing more.
        const float z = Wanted().z + _roamOffset.z;
        if (outside & BoundsEdge::Top && z < _onRail.ZAxisRange.y) {
            _roamOffset.z += Stride();
        } else if (outside & BoundsEdge::Bottom && z > _onRail.ZAxisRange.x) {
            _roamOffset.z -= Stride();
        }
        if (outside & BoundsEdge::Left) _roamOffset.x -= Stride();
        if (outside & BoundsEdge::Right) _roamOffset.x += Stride();
    }

    void Place(bool keepWhatTheRailAllows) {
        _oldTargetPosition = Agent().Position();
        _onRail = Rails().CalculatePositionOnRail(Wanted(), _roamOffset);
        if (keepWhatTheRailAllows) TakeRoamOffset(_onRail.Position);
    }

    glm::vec3 _oldTargetPosition{0}, _roamOffset{0};
    PositionOnRail _onRail;
};

class ForceFocusMotionMaster final : public MotionMasterBase {
  public:
    using MotionMasterBase::MotionMasterBase;

    void OnLateUpdate() override {
        // The position is set before the change, because Follow takes its offset from it when
        // enabled.
        _camera.SetLookAtPosition(OnRail(Wanted()));
        _camera.ChangeMotion(MotionType::Follow);
    }
};

class ForceHomingMotionMaster final : public MotionMasterBase {
  public:
    using MotionMasterBase::MotionMasterBase;

    void OnEnable() override { _homingPosition = _lastHomingPositionOnRail = _camera.LookAtPosition(); }

    void OnLateUpdate() override {
        constexpr float HomingDistanceSqr = 0.1f;
        const glm::vec3 goal = OnRail(Wanted());
        // This point glides towards the goal free of the rails; what is shown may be its place on
        // the rails instead.
        _homingPosition =
            SmoothDamp(_homingPosition, goal, _cameraVelocity, _camera.homingSpeed, FrameTime());
        glm::vec3 position = _homingPosition;
        // Far from the target it keeps to the rails, for as long as they lead anywhere.
        if (!_camera.IsTargetAgentVisible()) {
            const glm::vec3 onRail = OnRail(_homingPosition);
            // If the rail place no longer changes, as past the end of a rail, the camera leaves
            // the rails rather than wait there.
            if (!Same(onRail, _lastHomingPositionOnRail)) position = _lastHomingPositionOnRail = onRail;
        }
        // Within about 0.32 of the goal, the root of 0.1, it jumps the rest.
        const bool arrived = glm::dot(position - goal, position - goal) <= HomingDistanceSqr;
        _camera.SetLookAtPosition(arrived ? goal : position);
        if (arrived) _camera.ChangeMotion(MotionType::Follow);
    }

    void OnBeginDrag() override { _camera.ChangeMotion(MotionType::Free); }

  private:
    glm::vec3 _cameraVelocity{0}, _homingPosition{0}, _lastHomingPositionOnRail{0};
};

class HomingMotionMaster final : public MotionMasterBase {
  public:
    using MotionMasterBase::MotionMasterBase;

    void OnEnable() override {
        if (CanMove() && _camera.IsTargetAgentVisible()) _camera.ChangeMotion(MotionType::Follow);
    }

    void OnLateUpdate() override {
        // Visibility is tested before the step, so Follow starts from where the camera already
        // stands.
        if (_camera.IsTargetAgentVisible()) return _camera.ChangeMotion(MotionType::Follow);
        _camera.SetLookAtPosition(Slerp(_camera.LookAtPosition(), OnRail(Wanted()), _camera.homingSpeed));
    }

    void OnBeginDrag() override { _camera.ChangeMotion(MotionType::Free); }
};

class FreeMotionMaster final : public MotionMasterBase {
  public:
    using MotionMasterBase::MotionMasterBase;

    void OnEnable() override {
        _targetVisibleState = _camera.IsTargetAgentVisible();
        // Once true it stays so in this mode, and homing then waits for the timer.
        _targetOutOfScreen = !_targetVisibleState;
        _velocity = glm::vec3(0);
        _currentState = State::None;
        _timeOnScreen.reset();
        _needRecalculateMovablePath = false;
        _checkTargetPathIndexTime = Clock::GameTime() + CheckTargetPathIndexInterval;
        if (!CanMove()) return;
        // A standing target needs only the path through it; for a walking one the destination
        // picks the branch. It is raised by lookAtOffset.y to match the height of Wanted.
        if (Same(Agent().Velocity(), glm::vec3(0))) {
            Rails().CalculateMovablePath(Wanted());
        } else {
            Rails().CalculateMovablePath(Wanted(),
                                         Agent().Destination() + glm::vec3(0, _camera.lookAtOffset.y, 0));
        }
        StepOntoMovablePath();
    }

    void OnLateUpdate() override {
        // UpdateHomingTimer set this state in an earlier update, so a touch in between can still
        // call homing off.
        if (_currentState == State::Homing) _camera.ChangeMotion(MotionType::Home);
        if (_currentState == State::Flicked) Brake();
        // The way is taken out of _velocity, so a drag isn't applied again in the next frame.
        if (_currentState == State::Dragging && _velocity != glm::vec3(0))
            MoveBy(std::exchange(_velocity, {}));
        UpdateLookAt();
        if (_currentState == State::Homing) return;
        UpdateHomingTimer();
        if (_currentState != State::Homing) CheckPath();
    }

    void OnPointerDown(glm::vec2) override { _currentState = State::None; }
    void OnEndDrag() override { _currentState = State::None; }
    void OnPinch(float scale) override { _camera.AdjustZoom(scale); }

    void OnSingleTap(glm::vec2) override {
        if (!_targetVisibleState) return;
        _currentState = State::None;
        _camera.ChangeMotion(MotionType::Home);
    }

    void OnDrag(glm::vec2 delta) override {
        if (_currentState != State::Flicked) Push(State::Dragging, delta * _camera.dragSensitive);
    }
    void OnFlick(glm::vec2 vector) override { Push(State::Flicked, vector * _camera.flickSensitive); }

  private:
    enum class State { None, Dragging, Flicked, Homing };
    static constexpr float BrakingDistanceSqr = 1;
    static constexpr double CheckTargetPathIndexInterval = 5;

    // The ground follows the finger.
    void Push(State state, glm::vec2 way) {
        _currentState = state;
        // A delta of (3, -2) becomes (-3, 0, 2): screen x maps to world x and screen y to world z.
        _velocity = {-way.x, 0, -way.y};
    }

    void MoveBy(const glm::vec3& way) {
        _positionOnRail = Rails().CalculatePositionOnMovableRail(_camera.LookAtPosition() + way);
    }

    void StepOntoMovablePath() {
        MoveBy({});
        // The gap in y and z between the camera and the path becomes an offset that UpdateLookAt
        // fades out; sideways there is no such easing.
        _roamOffset = (_camera.Object().WorldPosition() - _positionOnRail) * glm::vec3(0, 1, 1);
    }

    void Brake() {
        const float most = std::min(glm::length(_velocity), _camera.maxFlickSpeed * FrameTime());
        const glm::vec3 step = _velocity * SmoothDamp(0.f, most, _flickVelocity, FrameTime(), FrameTime());
        _velocity -= step;
        // _velocity is the way still to go. Once a length of 1 or less remains, the flick ends and
        // this last step is dropped.
        if (glm::dot(_velocity, _velocity) > BrakingDistanceSqr) return MoveBy(step);
        _currentState = State::None;
    }

    void UpdateLookAt() {
        if (Same(_camera.LookAtPosition(), _positionOnRail)) return;
        _roamOffset = Lerp(_roamOffset, glm::vec3(0), Stride());
        _camera.SetLookAtPosition(_positionOnRail + _roamOffset);
    }

    // It goes home at once if the target has never left the screen, else a while after it came back.
    void UpdateHomingTimer() {
        // A drag or a flick restarts the wait, and so does the target leaving the screen, so only
        // an unbroken stretch in view counts.
        if (_currentState != State::None) return _timeOnScreen.reset();
        const bool wasVisible = std::exchange(_targetVisibleState, _camera.IsTargetAgentVisible());
        if (!_targetVisibleState) {
            _targetOutOfScreen |= wasVisible;
            return _timeOnScreen.reset();
        }
        _timeOnScreen = _timeOnScreen.value_or(0) + FrameTime();
        if (!_targetOutOfScreen || *_timeOnScreen > _camera.autoHomingStartTime)
            _currentState = State::Homing;
    }

    // The target may have walked into a branch that a drag can't reach. The path changes while it is unseen.
    void CheckPath() {
        if (Clock::GameTime() > _checkTargetPathIndexTime) {
            _checkTargetPathIndexTime = Clock::GameTime() + CheckTargetPathIndexInterval;
            if (!Rails().IsMovablePathContainPosition(Wanted())) _needRecalculateMovablePath = true;
        }
        if (!_needRecalculateMovablePath || _targetVisibleState) return;
        _needRecalculateMovablePath = false;
        // Unlike in OnEnable, the path is led through the camera's place, so the view stays where
        // the player dragged it, and the target decides at branches.
        Rails().CalculateMovablePath(_camera.LookAtPosition(), Wanted());
        StepOntoMovablePath();
    }

    State _currentState = State::None;
    glm::vec3 _velocity{0}, _positionOnRail{0}, _roamOffset{0};
    float _flickVelocity = 0;
    std::optional<float> _timeOnScreen;
    double _checkTargetPathIndexTime = 0;
    bool _needRecalculateMovablePath = false, _targetVisibleState = false, _targetOutOfScreen = false;
};

}

// The caller owns the master and has to enable it. Home and a value outside the enum both reach
// the last return.
std::unique_ptr<IMotionMaster> IMotionMaster::Make(MotionType type, ThirdPersonCamera& camera) {
    switch (type) {
        case MotionType::Follow:
            return std::make_unique<FollowMotionMaster>(camera);
        case MotionType::Free:
            return std::make_unique<FreeMotionMaster>(camera);
        case MotionType::ForceFocus:
            return std::make_unique<ForceFocusMotionMaster>(camera);
        case MotionType::ForceHome:
            return std::make_unique<ForceHomingMotionMaster>(camera);
        case MotionType::Home:
            break;
    }
    return std::make_unique<HomingMotionMaster>(camera);
}

}
