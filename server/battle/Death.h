#pragma once

#include "server/field/Hero.h"

namespace Server {

// An enemy of the first lesson, whose death would end it, until a card has been drawn.
bool HoldsOut(Unit& unit, const Hero* by);

// Within its bounds, without telling anybody.
void ChangeHp(Unit& unit, int64_t change, const Hero* by);

// After the hit that took its last HP has been told. A creature stays as long as that hit shows, and leaves
// its drops to those who fight or have struck it and to the one who struck it down, if there is one.
void Die(Unit& unit, Hero* killer, double showTime);

// Gives at once what would come when his last blows have been seen: before anything that could cost him it,
// such as a way out of the quest that they have won.
void Collect(Hero& hero);

// Where it lies, with all its HP.
void Revive(Hero& hero);
// On the arrival of one who had fallen before the game was closed.
void LieDown(Hero& hero);

}
