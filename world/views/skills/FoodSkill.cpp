/*
 * Loads the dish's icon when the skill starts, shows it on the skill's object and removes it at
 * the finish.
 */
#include "world/views/skills/FoodSkill.h"

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(FoodSkill);

void FoodSkill::OnStateStarted(SkillStateType type) {
    if (type == SkillStateType::Start) _iconRoutine.Start(*this, ShowIcon());
    AttackSkill::OnStateStarted(type);
}

Routine<> FoodSkill::ShowIcon() {
    // The id may be set later in the frame of the activation.
    co_await NextFrame();
    co_await _icon.Load(_masterFoodId);
    if (IsEnabled()) _icon.ShowOn(Object());
}

void FoodSkill::Finish() {
    // Stopped first, so that a load still under way cannot show the icon after it is hidden.
    _iconRoutine.Stop();
    FoodIcon::HideOn(Object());
    _icon.Release();
    AttackSkill::Finish();
}

}
