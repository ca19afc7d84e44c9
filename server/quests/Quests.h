#pragma once

#include <optional>
#include <vector>

#include "server/field/Hero.h"
#include "server/quests/Board.h"
#include "server/quests/Deeds.h"

// The servers set every state of a quest; the game asks for the next only after a skit and when the player
// leaves.
namespace Server {

// Checks all but whether another is held, pays and saves; that other one then ends. Nothing starts yet.
QuestAcceptanceResultCode Accept(Hero& hero, int64_t questId,
                                 const std::optional<QuestAcceptanceResource>& offered,
                                 std::optional<QuestAcceptanceResourceResult>& left);
// Into the copy of the quest in which a friend plays it, also after a new login.
void Accompany(Hero& hero, const Hero& other);
// Gives the quest without conditions or price. False where it can't be saved.
bool Take(Hero& hero, const QuestRow& quest);
// At login: a quest in the field that has time left, or was won before that ran out.
bool Resume(Hero& hero);

// After the game has been told that it holds the quest.
void Start(Hero& hero);
// Before the answer to LoadEnd, and after the arrival. They do nothing unless a quest is just starting.
void StartOnLoading(Hero& hero);
void PlayOnArrival(Hero& hero);

// The quest that it plays as it stands after these deeds; none where they don't count for it.
std::optional<AcceptingQuest> QuestAfter(const Hero& hero, const std::vector<Deed>& deeds);
// Once that is saved.
void Proceed(Hero& hero, const AcceptingQuest& record);
void Succeed(Hero& hero);
void Fail(Hero& hero, ReasonToFailQuest reason);

// Tells that the quest is over, wherever the character is. Does nothing without one.
void Drop(Hero& hero);

}
