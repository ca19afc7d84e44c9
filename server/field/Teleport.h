#pragma once

#include "server/field/Hero.h"

namespace Server {

// Sets the character off; it is there once its game has loaded the area. One that is on its way already
// arrives first.
void Teleport(Hero& hero, Destination destination);
// To where that area is entered.
void Teleport(Hero& hero, const std::shared_ptr<Area>& area);
// Without a quest this is the town that all share.
void TeleportToTown(Hero& hero);

// Out of all that it was doing there.
void LeaveArea(Hero& hero);

// Whether the quests that open this area are cleared.
bool MayEnter(const Character& character, int64_t masterAreaId);

}
