#pragma once

#include "world/views/ViewTypes.h"
#include "world/views/skills/SkillStateType.h"

namespace World {

// Keeps a unit's current skill in step with its animation. Without a skill it does nothing.
class SkillExecutor {
  public:
    explicit SkillExecutor(LegacyUnit& unit) : _unit(unit) {}

    void SetSkill(Skill* skill);
    bool HasSkill() const { return bool(_skill); }
    // It has a skill that has not finished.
    bool IsActive() const;

    void Activate(Skill* skill, bool channeling, bool showWeapon);
    // Lets go of what was being charged.
    void Cast();
    void Cancel();

    // For the animation states.
    void Action();
    void RaiseWeapon();
    void SetActive(bool active);
    void DeactivateIfPossible();

    void StopState(SkillStateType type);
    void ActivateState(SkillStateType type);
    void ActivateStateOrFinish(SkillStateType type);

  private:
    LegacyUnit& _unit;
    Ref<Skill> _skill;
};

}
