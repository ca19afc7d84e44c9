#pragma once

#include "world/mediators/Mediator.h"
#include "world/mediators/currency/CurrencyOperationMediator.h"

namespace World {

// Paying, for the menus: the holdings are up to date when the answer comes.
struct PlayerCurrencyOperationMediator : UIMediator, CurrencyOperations {};

}
