/*
 * Works out the numbers of battle: damage and healing, luck, and the times and strengths of
 * enchantments. Nothing here changes a unit; callers pass in what they know and apply the result
 * themselves. Apart from RollLuck, the same input gives the same result.
 */
#include "server/battle/Rules.h"

#include <algorithm>
#include <cmath>

namespace Server {

namespace {

// What a point of MP adds to a plain blow. Gathering it takes as long as a blow does.
constexpr double PerCost = 3;
constexpr double PerSkillLevel = 0.15;
// LuckFactors is indexed by Luck and must keep its order.
constexpr double WeaknessFactor = 1.5, LuckFactors[] = {1, 1.5, 2.5};
constexpr int32_t EnchantedLuck = 25, GiftedLuck = 10;  // per cent more critical blows
constexpr int32_t OverCriticals = 20;                   // per cent of the critical ones
// Bosses have so much HP that a part of it would decide the fight.
constexpr int64_t MostPoison = 30;

// What an enchantment and a passive make of a blow.
struct Factors {
    double Enchanted, Gifted;

    // Gifts multiply: an enchantment and two passives make 1.3 * 1.1 * 1.1 = 1.573 of a blow's
    // power.
    double For(const Help& help) const {
        return (help.IsEnchanted ? Enchanted : 1) * std::pow(Gifted, help.Gifts);
    }
};
constexpr Factors PowerFactors{1.3, 1.1}, GuardFactors{0.5, 0.9}, HuntFactors{1.3, 1.3};

// Level 1 changes nothing, and level 5 gives 1.6.
double Grown(int64_t skillLevel) { return 1 + PerSkillLevel * double(skillLevel - 1); }

}

bool Beats(Element attack, Element defence) {
    using enum Element;
    constexpr std::pair<Element, Element> pairs[] = {
        {Fire, Wind}, {Wind, Water}, {Water, Fire}, {Light, Dark}, {Dark, Light}};
    return Contains(pairs, std::pair(attack, defence));
}

// With 15 critical, an enchantment and two passives the chance is 15 + 25 + 20 = 60 per cent. A
// fifth of those are over-critical: 12 per cent of all blows, against 48 that are merely critical.
Luck RollLuck(int64_t critical, const Help& help) {
    const int32_t helped = (help.IsEnchanted ? EnchantedLuck : 0) + GiftedLuck * help.Gifts;
    if (!Roll(int32_t(critical) + helped)) return Luck::None;
    return Roll(OverCriticals) ? Luck::OverCritical : Luck::Critical;
}

GmclSkillEffectInfo EffectOf(const Data::SkillTable::Skill& skill, const UnitStatus& strength,
                             const Circumstances& how) {
    using enum SkillEffectType;
    // Both lists follow the order of Luck, which picks from them below.
    constexpr SkillEffectType damages[] = {Damage, CriticalDamage, OverCriticalDamage},
                              cures[] = {Healing, CriticalHealing, OverCriticalHealing};
    const bool heals = skill.Category == SkillCategory::Healing;
    const bool isWeakness = !heals && Beats(skill.Element, how.Defence);
    // An attack of 100 with a cost of 2 at level 1 in one strike makes 100 * 7 = 700; a critical
    // hit on a weakness makes 700 * 1.5 * 1.5 = 1575.
    double amount = double(skill.School == SkillSchool::Magic ? strength.MagicAttack : strength.Attack) *
                    (1 + PerCost * skill.Cost) * Grown(how.SkillLevel) / how.Strikes;
    amount *= PowerFactors.For(how.Power) * LuckFactors[size_t(how.Luck)];
    if (!heals) amount *= GuardFactors.For(how.Guard) * HuntFactors.For(how.Hunt);
    if (isWeakness) amount *= WeaknessFactor;
    // Lacking HP cuts before the limit does, so a cure of 500 for someone who lacks 200 isn't
    // marked as cut by a limit of 300.
    const int64_t whole = std::min<int64_t>(std::llround(amount), how.Lacking),
                  limit = heals ? strength.HealLimit : strength.DamageLimit;
    return {(heals ? cures : damages)[size_t(how.Luck)], std::min(whole, limit),
            (whole > limit ? CutAtLimit : 0) | (isWeakness ? HitsWeakness : 0)};
}

double TimeOf(EnchantEffect effect, int64_t skillLevel) {
    const double seconds = effect == EnchantEffect::Stun    ? StunTime
                           : effect == EnchantEffect::MaxHp ? FullTime
                                                            : EnchantTime;
    return seconds * Grown(skillLevel);
}

// Rounds up, so that even 1 HP gives 1 back: 95 makes 10 and 101 makes 11. GainOfFull rounds down.
int64_t RestOf(int64_t maxHp) { return (maxHp + 9) / 10; }
int64_t GainOfFull(int64_t maxHp) { return maxHp / 5; }

int64_t HpChangeOf(EnchantEffect effect, int64_t maxHp) {
    // At least 1, even for the smallest creatures. Poison takes 15 of 500, but of 2000 only
    // MostPoison instead of 60.
    const auto percent = [&](int64_t part) { return std::max<int64_t>(1, maxHp * part / 100); };
    if (effect == EnchantEffect::Poison || effect == EnchantEffect::Burn)
        return -std::min(percent(3), MostPoison);
    return effect == EnchantEffect::HpRegen ? percent(5) : 0;
}

// A maximum of 1 is enough to show the sign, because a share never falls below 1.
bool IsHarmful(EnchantEffect effect) { return effect == EnchantEffect::Stun || HpChangeOf(effect, 1) < 0; }

}
