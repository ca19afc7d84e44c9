#pragma once

#include "server/field/Hero.h"

namespace Server {

// At login: whom it has blocked, and who is recommended to it.
void TellAcquaintances(Hero& hero);

}
