#pragma once

#include "world/mediators/Mediator.h"

namespace World {

// Each currency has a mediator of its own: this one carries nothing. Nothing uses it yet.
struct CurrencyBagMediator : NetworkMediator {};

}
