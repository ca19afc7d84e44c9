/*
 * Plays the actions, effects and sounds of one skill state and tells the skill when they have
 * ended. Play switches the object on, and Begin starts everything at once or after a delay.
 * PlayNow fills the running lists, ManagedLateUpdate empties them as things end and then calls
 * Stop, which goes through Abort and reports to the skill. OnCreated has to run first, as Play
 * does nothing before it.
 */
#include "world/views/skills/SkillState.h"

#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/sound/SoundSource.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skills/Skill.h"

namespace World {

COMPONENT(SkillState);

namespace {

constexpr float ShortestDelay = 1.0f / 60;

}

void SkillState::OnCreated() {
    _skill = Object().GetAbove<Skill>(Inactive::Include);
    _actions = RefsOf(Object().GetAll<SkillStateAction>());
    for (SkillAnimatedObject& object : AnimatedObjects) object.Prepare(*this);
    _initialized = true;
    Object().SetActive(false);
}

void SkillState::Play(bool showEffect) {
    if (_isPlaying) return Log::Warning(Object().Name() + ".Play() - state already playing.");
    if (!_initialized) return;
    Object().SetActive(true);
    _showEffect = showEffect;
    // Set after SetActive: if OnEnabled runs inside that call, it finds _willPlay false and leaves
    // the start to Begin below, so that nothing begins twice.
    _isPlaying = _willPlay = true;
    Begin();
}

// Hiding the skill has ended the wait.
void SkillState::OnEnabled() {
    if (_willPlay && !_delay.Running()) Begin();
}

void SkillState::Begin() {
    const float delay = UseParentDelay && _skill ? _skill->Delay : Delay;
    // A delay of 0.01 is under a sixtieth of a second and plays within this call, as zero does;
    // 0.5 goes through PlayLater.
    if (delay < ShortestDelay) return PlayNow();
    _delay.Start(*this, PlayLater(delay));
}

Routine<> SkillState::PlayLater(float delay) {
    co_await Seconds(delay);
    PlayNow();
}

void SkillState::PlayNow() {
    _willPlay = false;
    // Takes in all actions, even those that never say they are playing. The next ManagedLateUpdate
    // drops these.
    _runningActions = _actions;
    for (size_t i = _actions.size(); i-- > 0;) {
        if (_actions[i]) _actions[i]->Play();
    }
    for (size_t i = AnimatedObjects.size(); i-- > 0;) {
        SkillAnimatedObject& object = AnimatedObjects[i];
        object.Play(_showEffect);
        // Points into AnimatedObjects, so that vector must not be resized while the state plays.
        if (!object.StopsWithState) _runningObjects.push_back(&object);
        if (object.IsFollowing()) RegisterUpdate();
    }
    const LegacyUnit* const source = _skill ? _skill->Source() : nullptr;
    for (size_t i = AudioSources.size(); i-- > 0;) {
        SkillAudioSource& sound = AudioSources[i];
        sound.Play(sound.UseOwnerPosition && source ? source->Object() : Object());
        if (!sound.StopsWithState) _runningSounds.push_back(&sound);
    }
    // Late updates are what notices the end. A state without effects and sounds gets them too and
    // finishes at the first one if no action holds it. One that has only things that stop with it
    // gets none, and plays until Stop or Abort is called.
    const bool waits = !_runningActions.empty() || !_runningObjects.empty() || !_runningSounds.empty();
    if (waits || (AnimatedObjects.empty() && AudioSources.empty())) RegisterLateUpdate();
}

void SkillState::Stop(bool finishState) {
    if (!_isPlaying) return Log::Warning(Object().Name() + ".Stop() - state already stopped.");
    // Effects still listed hold the state open, whoever calls; sounds and actions do not.
    // ManagedLateUpdate calls again when all three lists are empty.
    if (!_runningObjects.empty()) return;
    Abort();
    if (finishState && _skill) _skill->FinishState(StateType);
}

void SkillState::Abort() {
    if (!std::exchange(_isPlaying, false)) return;
    _willPlay = false;
    _runningActions.clear();
    _runningObjects.clear();
    _runningSounds.clear();
    UnregisterUpdate();
    UnregisterLateUpdate();
    Object().SetActive(false);
    for (const Ref<SkillStateAction>& action : _actions) {
        if (action) action->Stop();
    }
    for (SkillAudioSource& sound : AudioSources) {
        // A sound that may outlast its state is left to ring out, except in Idle, where it ends
        // with the charging.
        if (sound.StopsWithState || StateType == SkillStateType::Idle) sound.Stop();
    }
    for (SkillAnimatedObject& object : AnimatedObjects) object.Stop();
}

void SkillState::ManagedUpdate() {
    for (SkillAnimatedObject& object : AnimatedObjects) {
        if (object.IsFollowing()) object.Follow();
    }
}

void SkillState::ManagedLateUpdate() {
    std::erase_if(_runningObjects, [](SkillAnimatedObject* object) {
        if (object->IsPlaying()) return false;
        object->Stop();
        return true;
    });
    std::erase_if(_runningSounds, [](const SkillAudioSource* sound) { return !sound->IsPlaying(); });
    std::erase_if(_runningActions, [](const auto& action) { return !action || !action->IsPlaying(); });
    if (_runningObjects.empty() && _runningSounds.empty() && _runningActions.empty()) Stop(true);
}

void SkillState::OnDisabled() {
    for (SkillAudioSource& sound : AudioSources) {
        // A loop has no end of its own, so it would go on after the object is hidden.
        if (sound.Loops()) sound.Stop();
    }
}

// What sticks to a unit is not below this.
void SkillState::OnDestroyed() {
    for (SkillAnimatedObject& object : AnimatedObjects) object.DestroyInstance();
}

Skill* SkillStateAction::GetSkill() const {
    const SkillState* const state = Object().Get<SkillState>();
    return state ? state->GetSkill() : nullptr;
}

LegacyUnit* SkillStateAction::Source() const { return GetSkill() ? GetSkill()->Source() : nullptr; }

}
