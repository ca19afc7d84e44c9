/*
 * Turns the steps of a unit's cast into calls on its current skill and animation triggers on the
 * unit. Activate or SetSkill chooses the skill that the other methods act on; with none set they
 * do nothing.
 */
#include "world/views/skills/SkillExecutor.h"

#include "world/views/LegacyUnit.h"
#include "world/views/skills/AttackSkill.h"

namespace World {

void SkillExecutor::SetSkill(Skill* skill) { _skill = skill; }

// Wider than Skill::IsActive: it also holds without a current state, while a cast waits for its
// action or a missile is in flight.
bool SkillExecutor::IsActive() const { return _skill && !_skill->IsFinished(); }

void SkillExecutor::Activate(Skill* skill, bool channeling, bool showWeapon) {
    // The former one may have been left hidden by a raised weapon.
    SetActive(true);
    _skill = skill;
    if (!skill) return;
    _unit.SetCurrentSkill(skill);
    _unit.ResetCancel();
    _unit.ResetAction();
    _unit.SetShowWeapon(showWeapon);
    if (channeling) {
        _unit.TriggerChannel();
    } else if (const auto attack = _skill.As<AttackSkill>()) {
        _unit.TriggerCast(attack->ActionAnimation());
    }
    // Comes last, because the skill may play its first state inside this call and the unit must be
    // set up by then.
    skill->ActivateWith(&_unit, channeling);
}

void SkillExecutor::Cast() {
    // For an attack this starts the clip and leaves the Action state alone; other skills enter it
    // at once.
    if (const auto attack = _skill.As<AttackSkill>()) return _unit.TriggerCast(attack->ActionAnimation());
    Action();
}

void SkillExecutor::Cancel() {
    if (!_skill) return;
    _unit.TriggerCancel();
    if (IsActive()) ActivateStateOrFinish(SkillStateType::Cancel);
}

// One whose action is over before its clip begins is not played again.
void SkillExecutor::Action() {
    if (IsActive() && !_skill->HasPassedAction()) ActivateStateOrFinish(SkillStateType::Action);
}

void SkillExecutor::RaiseWeapon() {
    // A skill that lacks this state has its current one paused instead, and asking for that one
    // later plays it anew.
    if (IsActive() && !_skill->ActivateState(SkillStateType::RaiseWeapon)) _skill->PauseCurrentState();
}

void SkillExecutor::SetActive(bool active) {
    if (_skill) _skill->Object().SetActive(active);
}

void SkillExecutor::DeactivateIfPossible() {
    if (_skill) _skill->DeactivateIfPossible();
}

void SkillExecutor::StopState(SkillStateType type) {
    if (_skill) _skill->StopState(type);
}

void SkillExecutor::ActivateState(SkillStateType type) {
    if (_skill) _skill->ActivateState(type);
}

void SkillExecutor::ActivateStateOrFinish(SkillStateType type) {
    if (_skill) _skill->ActivateStateOrFinish(type);
}

}
