#pragma once

#include "foundation/ManagedBehaviour.h"
#include "platform/core/Delegate.h"
#include "world/views/ViewTypes.h"
#include "world/views/skills/SkillStateType.h"

namespace World {

class SkillState;

// What is seen and heard of a cast, a hit, a meal, a death: it walks through its states, plays the state
// objects below it that belong to each, and goes on when those have ended. It can be played again and again.
class Skill : public Foundation::ManagedBehaviour {
  public:
    using Callback = Delegate<void(Skill&)>;
    // Gets the state that was left.
    using StateCallback = Delegate<void(Skill&, SkillStateType)>;

    // The visual kit's id.
    int32_t Id = 0;
    // Seconds, for the states that take it over.
    float Delay = 0;
    FIELDS(Id, Delay, AS(_facing, "Facing"));

    // A copy that goes back to the instance pool when it has finished. None without a pool, or when the
    // template is no skill.
    static Skill* FromPool(const Asset<SceneObject>& original);

    // Nothing while a state is current.
    void ActivateWith(LegacyUnit* source);
    // For a cast: it may wait for the action of the unit's clip instead of beginning.
    void ActivateWith(LegacyUnit* source, bool channeling);
    void Deactivate() { ChangeState(SkillStateType::None); }
    // Ends all of it at once, and tells nobody.
    void Abort();

    // False for a state that it lacks.
    bool ActivateState(SkillStateType type);
    bool ActivateStateOrFinish(SkillStateType type);
    // Ends the skill if this is its current state.
    bool StopState(SkillStateType type);
    // Stops what plays, and stays in its state. Asking for that state again plays it anew.
    void PauseCurrentState();
    void DeactivateIfPossible();
    bool FinishIfPossible();
    // For a state object that has ended.
    void FinishState(SkillStateType type);

    bool HasState(SkillStateType type) const { return _stateMask & Bit(type); }
    // Such a state is passed through at once where it has no objects.
    bool HasOverriddenStateMethod(SkillStateType type) const { return OverriddenMethods() & Bit(type); }
    bool HasUsableState(SkillStateType type) const;

    SkillStateType CurrentState() const { return _currentStateType; }
    bool IsActive() const { return _currentStateType != SkillStateType::None; }
    bool IsFinished() const { return _finished; }
    // What is left of the run is what follows, such as a missile's flight.
    bool HasPassedAction() const { return _hasActed && _currentStateType != SkillStateType::Action; }
    // The unit on which it plays, until it has finished.
    LegacyUnit* Source() const { return _source.Get(); }

    Facing GetFacing() const { return _facing; }
    void SetFacing(Facing facing);
    void ResetFacing() { SetFacing(Facing::Right); }
    void SetPosition(const glm::vec3& position) { Object().SetLocalPosition(position); }

    // Listeners serve one run: they are dropped when it has left its last state.
    void AddSkillFinishedListener(Callback callback) { _skillFinished.All.push_back(std::move(callback)); }
    void AddStateStartedListener(StateCallback callback) { _stateStarted.All.push_back(std::move(callback)); }
    void AddStateFinishedListener(StateCallback callback) {
        _stateFinished.All.push_back(std::move(callback));
    }
    void RemoveSkillFinishedListener(const Callback& callback) { std::erase(_skillFinished.All, callback); }
    void RemoveStateStartedListener(const StateCallback& callback) {
        std::erase(_stateStarted.All, callback);
    }
    void RemoveFinishedListener(const StateCallback& callback) { std::erase(_stateFinished.All, callback); }
    void RemoveAllListeners();
    size_t ListenerCount() const;

    void OnCreated() override;

  protected:
    static constexpr uint32_t Bit(SkillStateType type) { return 1u << uint32_t(type); }

    virtual uint32_t OverriddenMethods() const { return 0; }
    virtual void OnStateStarted(SkillStateType) {}
    virtual bool CanFinish() const { return true; }
    virtual void Finish();

  private:
    template <class Handler>
    struct Listeners {
        std::vector<Handler> All, Spare;
    };

    template <class Handler, class... Args>
    void Call(Listeners<Handler>& listeners, Args... args);
    SkillStateType ActivationState() const;
    SkillStateType NextState(SkillStateType type) const;
    void ChangeState(SkillStateType type);
    void StopStateObjects(SkillStateType type, bool finish);
    void ReturnToPool();

    std::vector<Ref<SkillState>> _states;
    uint32_t _stateMask = 0;
    SkillStateType _currentStateType{};
    int32_t _activeStateCount = 0;
    // Counts changes of state: a listener may end or restart the skill that calls it.
    uint32_t _changes = 0;
    bool _finished = false, _isPaused = false, _hasActed = false;
    Ref<LegacyUnit> _source;
    Facing _facing = Facing::Right;
    Asset<SceneObject> _pooledFrom;
    Listeners<Callback> _skillFinished;
    Listeners<StateCallback> _stateStarted, _stateFinished;
};

}
