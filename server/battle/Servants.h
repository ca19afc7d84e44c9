#pragma once

#include "server/field/Hero.h"

// Servants follow their owner by themselves, strike its foe and are never struck.
namespace Server {

constexpr GmclBattleStatus ServantStatus{{1, 1}, {}};

// Does nothing for a skill that summons none. A new one takes the place of the former.
void Summon(Hero& hero, int64_t masterSkillId);
void DismissServants(Hero& hero);

void ShowServants(const Hero& owner, Hero& to);

}
