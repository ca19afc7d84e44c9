#pragma once

#include <vector>

#include "server/belongings/Character.h"
#include "server/quests/Deeds.h"

namespace Server {

// For a new character: what was due to be reset before its time counts as reset.
void BeginMissions(Character& character);

// Also releases those whose time has come.
void CountForMissions(Hero& hero, const std::vector<Deed>& deeds);
// The same within a change of the account, where nobody is to be told.
void UpdateMissions(Character& character);

// After an arrival: the groups of that field, and those of the events.
void TellMissionGroups(Hero& hero);

}
