#pragma once

#include "server/field/Hero.h"

namespace Server {

// The new skirmish is told before the old: the other way round the weapon would be sheathed.
BattleGroupJoinRequestResult JoinSkirmish(Hero& hero, int64_t creatureId);

// LeaveSkirmish and EndSkirmish do nothing where there is none.
void LeaveSkirmish(Hero& hero);
void EndSkirmish(Creature& creature);

void ShowSkirmishes(const Area& area, Hero& to);

}
