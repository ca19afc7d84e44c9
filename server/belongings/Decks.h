#pragma once

#include "server/belongings/Character.h"

namespace Server {

struct Hero;

// Whether the character has its job and its weapons, in just so many slots, and may carry them so.
bool IsAllowed(const Character& character, const WeaponDeck& deck);

// Gives every slot of its job a weapon: first those that the deck lacks, in the order in which they came.
void FillDeck(const Character& character, WeaponDeck& deck);

// One that it lacks, of level 1, with a deck of its weapons.
void AddJob(Character& character, int64_t jobId);

Deck DeckRecord(const Character& character, const WeaponDeck& deck);
JobWithDeck JobRecord(const Character& character, int64_t jobId);

// After the current deck or one of its weapons has changed: a new hand, look and status.
void Refresh(Hero& hero);
// After the current job has changed.
void TellJobChange(Hero& hero);
void TellCostCorrections(Hero& hero);

}
