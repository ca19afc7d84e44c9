#pragma once

#include "network/records/Decks.h"
#include "server/field/Hero.h"

// What a character has at hand in battle: its cards and its foods.
namespace Server {

// The ids of the skills: those of the cards follow the main weapon's, and the food slots' stand apart.
constexpr int64_t NormalSkillId = 1, MainSkillId = 2, FirstFoodSkillId = 101;

// A fresh hand from the current deck.
GmclActiveDeck Deal(Hero& hero);

// Once this has succeeded, a result or a cancelling follows the answer.
UseSkillRequestResult UseSkill(Hero& hero, int64_t skillId, int64_t targetId);
// What follows the result of a character's own cast.
void Spend(Hero& hero, const Cast& cast);

void TellAnimas(Hero& hero);
void TellFoodDeck(Hero& hero);

}
