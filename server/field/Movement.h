#pragma once

#include <vector>

#include "server/field/Hero.h"

namespace Server {

// At the speed that it has now.
void SetOff(Hero& hero, const std::vector<GmclPosition>& way);

// From its arrival on: where it comes to, whether it has left its fight behind, and how it rests.
void Watch(Hero& hero);

}
