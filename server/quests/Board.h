#pragma once

#include <optional>
#include <vector>

#include "server/belongings/Character.h"
#include "server/content/Menus.h"

// Which quests a character may take, and what they cost and give.
namespace Server {

struct Hero;

using QuestRow = Data::QuestTable::Quest;

// Most groups are always open.
Menus::Offer TermsOfGroup(const Menus& menus, int32_t groupId);
bool IsGroupReleased(const Character& character, int32_t groupId);
// Whether the quest is open, and its group too.
bool IsReleased(const Character& character, const QuestRow& quest);
QuestAcceptanceCondition AcceptanceConditionOf(const Character& character, const QuestRow& quest);

// None for what is free, as all is in the tutorial.
std::optional<Item> PriceOf(const Character& character, const QuestRow& quest);
std::optional<Item> ContinuePriceOf(const Character& character, const QuestRow& quest);

// The row that is played for this quest: its own, or the one that was drawn. Null while none has been.
const QuestRow* PlayedRow(const Character& character, const QuestRow& quest);
// Within a change of the account. Draws once for each row of the schedule.
void DrawLot(Character& character, const QuestRow& quest);

std::vector<Item> RewardsOf(const QuestRow& quest, int64_t clears);

// The parts of the game whose quests are still to be cleared.
void TellSeals(Hero& hero);
void TellReleasedBy(Hero& hero, int64_t questId);

}
