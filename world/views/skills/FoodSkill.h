#pragma once

#include "world/views/skills/AttackSkill.h"
#include "world/views/skills/FoodIcon.h"

namespace World {

// A meal: shows the dish on the sprite renderer below it.
class FoodSkill : public AttackSkill {
  public:
    // In the frame of the activation.
    void SetMasterFoodId(int32_t masterFoodId) { _masterFoodId = masterFoodId; }

    void OnDisabled() override { _icon.Release(); }

  private:
    uint32_t OverriddenMethods() const override {
        return AttackSkill::OverriddenMethods() | Bit(SkillStateType::Start);
    }
    void OnStateStarted(SkillStateType type) override;
    void Finish() override;
    Routine<> ShowIcon();

    int32_t _masterFoodId = -1;
    FoodIcon _icon;
    RoutineSlot _iconRoutine;
};

}
