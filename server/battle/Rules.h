#pragma once

#include <limits>

#include "network/records/Battle.h"
#include "server/content/Rows.h"

// The numbers of battle. Those of each creature are in world.json; tools/fights shows what they make of it.
namespace Server {

// Seconds.
constexpr double ChargeTime = 0.45;  // of a card
constexpr double EnchantTime = 10, StunTime = 3, FullTime = 60, EnchantActsEvery = 2;
constexpr double FirmTime = 8;      // who has been stunned resists the next stun for so long
constexpr double ReviveAfter = 5;   // outside a quest
constexpr double RestEvery = 1;     // of who is out of the fight
constexpr double PatienceTime = 8;  // until a creature that is left alone rests

constexpr int32_t CreaturesMiss = 10, CreaturesEnchant = 20;  // per cent
constexpr int64_t ServantsShare = 2;                          // of their owner's strength, as its divisor

// What an ordinary creature's first blow in a fight counts for: cards end many a fight before its second.
constexpr double FirstBlow = 4;

constexpr int32_t MpPerBlow = 1, GiftedMp = 25;  // the latter in per cent, for one more

// Marks of a hit, and of an enchantment.
constexpr int32_t CutAtLimit = 2, HitsWeakness = 16;
constexpr int32_t Lands = 2, IsResisted = 4;

bool Beats(Element attack, Element defence);

// What helps a fighter: an enchantment much and for a time, a passive a little and always. Each passive
// counts: a grown weapon often teaches what its job knows already.
struct Help {
    bool IsEnchanted = false;
    int32_t Gifts = 0;
};

enum class Luck { None, Critical, OverCritical };

struct Circumstances {
    Luck Luck{};
    Help Power;  // in the skill's school
    Help Guard;  // of the target
    Help Hunt;   // of what the target is
    int64_t SkillLevel = 1;
    int32_t Strikes = 1;                                    // that share its strength
    int64_t Lacking = std::numeric_limits<int64_t>::max();  // HP, which is all that a cure can give
    Element Defence{};
};

Luck RollLuck(int64_t critical, const Help& help);

// The damage or the healing of a skill in hands of that strength.
GmclSkillEffectInfo EffectOf(const Data::SkillTable::Skill& skill, const UnitStatus& strength,
                             const Circumstances& how);

// A grown skill's enchantments last longer.
double TimeOf(EnchantEffect effect, int64_t skillLevel);

// What a rest gives back, and what a good meal adds.
int64_t RestOf(int64_t maxHp);
int64_t GainOfFull(int64_t maxHp);

// What an enchantment adds to HP, or takes, each time that it acts.
int64_t HpChangeOf(EnchantEffect effect, int64_t maxHp);

// These go to whom a skill strikes; all others to the caster, or the friends reached.
bool IsHarmful(EnchantEffect effect);

}
