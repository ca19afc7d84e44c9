#pragma once

#include <optional>
#include <vector>

#include "server/belongings/Character.h"
#include "server/quests/Deeds.h"

namespace Server {

// For a new character: what was due to be reset before its time counts as reset.
void BeginMissions(Character& character);

// All of them after these deeds, with those whose time has come; none where the deeds don't count for any.
std::optional<std::vector<ReleasedMission>> MissionsAfter(const Hero& hero, const std::vector<Deed>& deeds);
// Once they are saved.
void TellMissions(Hero& hero, const std::vector<ReleasedMission>& before);
// Within a change of the account, where nobody is to be told.
void UpdateMissions(Character& character);
// Counts the day, once. An event that has come back has its missions again.
void BeginDay(Hero& hero);

// After an arrival: the groups of that field, and those of the events.
void TellMissionGroups(Hero& hero);

}
