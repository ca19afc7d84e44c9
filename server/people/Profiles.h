#pragma once

#include "server/field/Hero.h"

namespace Server {

// At login: whom it has blocked, and who is recommended to it.
void TellAcquaintances(Hero& hero);
// At the end of its tutorial: it is recommended to all others in play, who could not meet it before.
void Introduce(Hero& newcomer);

}
