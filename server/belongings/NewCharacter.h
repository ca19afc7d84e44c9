#pragma once

#include <string>

#include "server/belongings/Character.h"

// All within a change of the account.
namespace Server {

struct Account;
struct Menus;

// With what everybody begins with, before the tutorial.
Character& AddCharacter(Account& account, const Menus& menus, int64_t id, std::string name, Race race,
                        const CharacterShape& shape);

// As if it had been played.
void SkipTutorial(Character& character);

}
