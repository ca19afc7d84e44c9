/*
 * Runs a skill through its states, from the activation to the return to the pool. ChangeState
 * leaves the former state, plays the objects of the new one and tells the listeners; objects that
 * end report to FinishState, and the last of them moves the skill on to NextState. Leaving for
 * None tries to finish, which subclasses can hold back through CanFinish, so a skill may be
 * without a state and still unfinished. Listeners may restart or end the skill in the middle of a
 * call, and _changes is how the code around them notices.
 */
#include "world/views/skills/Skill.h"

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/InstancePool.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skills/SkillState.h"

namespace World {

COMPONENT(Skill);

Skill* Skill::FromPool(const Asset<SceneObject>& original) {
    InstancePool* const pool = InstancePool::Get();
    const Skill* const authored = original ? original->Get<Skill>() : nullptr;
    Skill* const copy = pool && authored ? pool->Acquire(*authored) : nullptr;
    // Remembered for ReturnToPool; a skill that was not made here has no original and is not
    // released after its finish.
    if (copy) copy->_pooledFrom = original.Shared();
    return copy;
}

void Skill::OnCreated() {
    _states = RefsOf(Object().GetAllBelow<SkillState>());
    for (const Ref<SkillState>& state : _states) _stateMask |= Bit(state->StateType);
}

bool Skill::HasUsableState(SkillStateType type) const {
    return type != SkillStateType::None && (HasState(type) || HasOverriddenStateMethod(type));
}

SkillStateType Skill::ActivationState() const {
    for (const SkillStateType type : {SkillStateType::Start, SkillStateType::Idle, SkillStateType::Action}) {
        if (HasUsableState(type)) return type;
    }
    return SkillStateType::None;
}

SkillStateType Skill::NextState(SkillStateType type) const {
    // A missing follower is not skipped: after Start without a usable Idle comes None, even if
    // there is an Action.
    const auto ifUsable = [&](SkillStateType next) {
        return HasUsableState(next) ? next : SkillStateType::None;
    };
    switch (type) {
        case SkillStateType::Start:
            return ifUsable(SkillStateType::Idle);
        case SkillStateType::Idle:
        case SkillStateType::RaiseWeapon:
            return ifUsable(SkillStateType::Action);
        case SkillStateType::Action:
        case SkillStateType::Cancel:
            return ifUsable(SkillStateType::Stop);
        default:
            return SkillStateType::None;
    }
}

void Skill::ActivateWith(LegacyUnit* source) {
    if (IsActive() || !source) return;
    _source = source;
    _hasActed = false;
    if (ActivationState() != SkillStateType::None) return ChangeState(ActivationState());
    Log::Error("Cannot activate skill " + Object().Name() + ".");
    Finish();
}

void Skill::ActivateWith(LegacyUnit* source, bool channeling) {
    if (IsActive() || !source) return;
    _source = source;
    _hasActed = false;
    const SkillStateType first = ActivationState();
    // Idle is shown only while charging, and nothing else is.
    if (HasUsableState(SkillStateType::Action) && channeling != (first == SkillStateType::Idle)) {
        // Unfinished but without a state until the action is asked for. If Idle comes first, a
        // cast without channeling waits here and one with it enters Idle; if Start comes first, it
        // is the other way round.
        _finished = false;
        // No ChangeState counts this start, so a Finish whose listener made it would otherwise go
        // on to clear the new source.
        ++_changes;
    } else if (first != SkillStateType::None) {
        ChangeState(first);
    } else {
        Log::Error(Object().Name() + " cannot be activated.");
    }
}

void Skill::Abort() {
    RemoveAllListeners();
    // Makes a ChangeState that is still on the stack give up. With no state current, FinishState
    // ignores objects that end from here on.
    ++_changes;
    _currentStateType = SkillStateType::None;
    _activeStateCount = 0;
    for (const Ref<SkillState>& state : _states) {
        if (state) state->Abort();
    }
    if (!_finished) Finish();
}

bool Skill::ActivateState(SkillStateType type) {
    if (type != SkillStateType::None && !HasUsableState(type)) return false;
    ChangeState(type);
    return true;
}

bool Skill::ActivateStateOrFinish(SkillStateType type) {
    if (ActivateState(type)) return true;
    if (_finished || IsActive()) {
        Deactivate();
    } else {
        // Here the skill has no current state but is unfinished, as while it waits for its action,
        // so there is no state to leave.
        FinishIfPossible();
    }
    return false;
}

bool Skill::StopState(SkillStateType type) {
    if (type != _currentStateType) return false;
    Deactivate();
    return true;
}

void Skill::PauseCurrentState() {
    if (!IsActive()) return;
    _isPaused = true;
    StopStateObjects(_currentStateType, false);
    Call(_stateFinished, _currentStateType);
}

void Skill::DeactivateIfPossible() {
    if (!_finished && CanFinish() && _activeStateCount <= 0) Deactivate();
}

bool Skill::FinishIfPossible() {
    if (_finished || !CanFinish()) return false;
    Finish();
    return true;
}

void Skill::FinishState(SkillStateType type) {
    // An end reported for a state already left is ignored. With two objects in Action the first
    // end brings the count from 2 to 1, the second to 0, and Stop follows if it is usable.
    if (IsActive() && type == _currentStateType && --_activeStateCount <= 0) ChangeState(NextState(type));
}

void Skill::StopStateObjects(SkillStateType type, bool finish) {
    for (const Ref<SkillState>& state : _states) {
        if (state && state->StateType == type && state->IsPlaying()) state->Stop(finish);
    }
}

void Skill::ChangeState(SkillStateType type) {
    // Asking for the current state does nothing unless it is paused. None is let in even when
    // already current, so a skill waiting without a state can be ended.
    while (type != _currentStateType || type == SkillStateType::None || _isPaused) {
        _isPaused = false;
        const SkillStateType former = std::exchange(_currentStateType, type);
        const uint32_t change = ++_changes;
        const auto goesOn = [&] { return change == _changes; };
        _activeStateCount = 0;

        // While the source is still known, which their actions may have to set right.
        if (former != SkillStateType::None) StopStateObjects(former, true);
        if (type == SkillStateType::None) FinishIfPossible();
        if (goesOn() && former != SkillStateType::None) Call(_stateFinished, former);
        // Whoever ended or restarted the skill during the calls has already set its state, and
        // going on would overwrite that.
        if (!goesOn()) return;
        if (type == SkillStateType::None) return Call(_stateStarted, former);

        _finished = false;
        _hasActed |= type == SkillStateType::Action;
        for (const Ref<SkillState>& state : _states) {
            if (!state || state->StateType != type) continue;
            ++_activeStateCount;
            state->Play(_source && _source->ShowEffect);
        }
        Call(_stateStarted, former);
        if (goesOn()) OnStateStarted(type);
        // With objects the walk waits for FinishState; a state that has just its overridden method
        // goes straight on to the next.
        if (!goesOn() || HasState(type)) return;
        type = NextState(type);
    }
}

void Skill::Finish() {
    _finished = true;
    // A listener that starts a new run changes the count; the source and the pooled copy then
    // belong to that run and are kept.
    const uint32_t change = _changes;
    Call(_skillFinished);
    if (change != _changes) return;
    _source = nullptr;
    ReturnToPool();
}

void Skill::ReturnToPool() {
    const Asset<SceneObject> original = std::exchange(_pooledFrom, {});
    if (!original) return;
    ResetFacing();
    if (InstancePool* pool = InstancePool::Get()) return pool->Release(original.Get(), &Object());
    Destroy(&Object());
}

template <class Handler, class... Args>
void Skill::Call(Listeners<Handler>& listeners, Args... args) {
    // The calls go over a copy, since a listener may add or remove listeners. It borrows the spare
    // buffer to save an allocation; a nested call on the same list finds that taken and makes its
    // own.
    std::vector<Handler> called = std::move(listeners.Spare);
    called = listeners.All;
    // Before the calls, so that those who listen for the next run in them are kept.
    if (!IsActive()) listeners.All.clear();
    for (const Handler& listener : called) listener(*this, args...);
    called.clear();
    listeners.Spare = std::move(called);
}

void Skill::SetFacing(Facing facing) {
    _facing = facing;
    FacingUtils::UpdateFacing(Object(), facing);
}

void Skill::RemoveAllListeners() {
    _skillFinished.All.clear();
    _stateStarted.All.clear();
    _stateFinished.All.clear();
}

size_t Skill::ListenerCount() const {
    return _skillFinished.All.size() + _stateStarted.All.size() + _stateFinished.All.size();
}

}
