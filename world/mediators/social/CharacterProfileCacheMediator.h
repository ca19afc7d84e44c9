#pragma once

#include "world/mediators/Mediator.h"
#include "world/mediators/social/CharacterProfileMediator.h"

namespace World {

// Players' profiles through the engine, which remembers the simple ones.
struct CharacterProfileCacheMediator : UIMediator, CharacterProfileRequests {};

}
