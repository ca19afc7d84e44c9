#include "server/battle/Rules.h"

#include <algorithm>
#include <cmath>

namespace Server {

bool Beats(Element attack, Element defence) {
    using enum Element;
    constexpr std::pair<Element, Element> pairs[] = {
        {Fire, Wind}, {Wind, Water}, {Water, Fire}, {Light, Dark}, {Dark, Light}};
    return Contains(pairs, std::pair(attack, defence));
}

GmclSkillEffectInfo EffectOf(const Data::SkillTable::Skill& skill, const UnitStatus& strength,
                             const Circumstances& how) {
    using enum SkillEffectType;
    const bool heals = skill.Category == SkillCategory::Healing;
    const bool isWeakness = !heals && Beats(skill.Element, how.Defence);
    double amount = double(skill.School == SkillSchool::Magic ? strength.MagicAttack : strength.Attack) *
                    (1 + skill.Cost);
    if (how.IsEmpowered) amount *= 1.3;
    amount *= how.Edge;
    if (how.IsCritical) amount *= 1.5;
    if (isWeakness) amount *= 1.5;
    if (how.IsGuarded && !heals) amount /= 2;
    const int64_t whole = std::llround(amount), limit = heals ? strength.HealLimit : strength.DamageLimit;
    return {heals ? (how.IsCritical ? CriticalHealing : Healing) : (how.IsCritical ? CriticalDamage : Damage),
            std::min(whole, limit), (whole > limit ? CutAtLimit : 0) | (isWeakness ? HitsWeakness : 0)};
}

int64_t HpChangeOf(EnchantEffect effect, int64_t maxHp) {
    const auto percent = [&](int64_t part) { return std::max<int64_t>(1, maxHp * part / 100); };
    if (effect == EnchantEffect::Poison || effect == EnchantEffect::Burn) return -percent(3);
    return effect == EnchantEffect::HpRegen ? percent(5) : 0;
}

bool IsHarmful(EnchantEffect effect) {
    return effect == EnchantEffect::Stun || effect == EnchantEffect::Poison || effect == EnchantEffect::Burn;
}

}
