#pragma once

#include <glm/vec3.hpp>
#include <string>

#include "platform/core/Delegate.h"
#include "platform/core/Enum.h"

namespace World {

ENUM(CombatTextType, (None, 0), (Damage, 1), (CriticalDamage, 2), (Heal, 3), (CriticalHeal, 4),
     (MpRecovery, 5), (Miss, 6), (Guard, 7), (Burn, 8), (Poison, 9), (DamageOverTime, 10), (HpRegen, 11),
     (MpRegen, 12), (OverCriticalDamage, 13), (OverCriticalHeal, 14));

// Flags: the marks beside a number.
ENUM(CombatTextStyle, (None, 0), (Limit, 1), (Weak, 2));

constexpr CombatTextStyle operator|(CombatTextStyle a, CombatTextStyle b) {
    return CombatTextStyle(int32_t(a) | int32_t(b));
}
constexpr bool HasCombatTextStyleFlag(CombatTextStyle style, CombatTextStyle flag) {
    return int32_t(style) & int32_t(flag);
}

using CombatTextHideHandler = Platform::Delegate<void()>;

// A number or a word that pops up over a unit, and hides itself again.
class ICombatTextView {
  public:
    // Called by every Hide, whoever asked for it.
    CombatTextHideHandler NotifyHide;

    virtual CombatTextType TextType() const = 0;
    // A higher one is drawn on top.
    virtual int32_t DisplayOrder() const = 0;
    virtual void SetDisplayOrder(int32_t order) = 0;

    virtual void Show(const glm::vec3& position, const std::string& hitValue,
                      CombatTextStyle displayStyle) = 0;
    virtual void Hide() = 0;

  protected:
    ~ICombatTextView() = default;
};

}
