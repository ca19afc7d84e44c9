#pragma once

#include "server/field/Hero.h"

namespace Server {

// Does nothing where there is none.
void EndHarvest(Hero& hero);

void TellTools(Hero& hero);

}
