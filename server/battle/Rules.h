#pragma once

#include "network/records/Battle.h"
#include "server/content/Rows.h"

// The numbers of battle.
namespace Server {

// Marks of a hit.
constexpr int32_t CutAtLimit = 2, HitsWeakness = 16;

bool Beats(Element attack, Element defence);

struct Circumstances {
    bool IsCritical = false;
    bool IsEmpowered = false;  // by an enchantment of the skill's school
    bool IsGuarded = false;    // by one of the target
    double Edge = 1;           // by the passives of both, and by what the caster is strong against
    Element Defence{};
};

// The damage or the healing of a skill in hands of that strength.
GmclSkillEffectInfo EffectOf(const Data::SkillTable::Skill& skill, const UnitStatus& strength,
                             const Circumstances& how);

// What an enchantment adds to HP, or takes, each time that it acts.
int64_t HpChangeOf(EnchantEffect effect, int64_t maxHp);

// These go to whom a skill strikes; all others to the caster, or the friends reached.
bool IsHarmful(EnchantEffect effect);

}
