#pragma once

#include "world/mediators/Mediator.h"
#include "world/mediators/currency/TicketBagMediator.h"

namespace World {

// The player's tickets, for the menus.
struct PlayerTicketBagMediator : UIMediator {
    Query<void(TicketBagResponse, FailedResponse)> RequestTicketBag;
};

}
