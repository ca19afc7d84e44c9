#pragma once

#include "server/belongings/Character.h"

namespace Server {

struct Hero;

Avatar AvatarOf(const Character& character);

// With the first choice in place of each that the rows lack.
void SetBody(AvatarSet& set, Race race, const CharacterShape& shape);

// To everybody around.
void TellLooks(Hero& hero);
void TellCharacterInfo(Hero& hero);

}
