/*
 * Declares how tickets reach the rest of the world code: an event for a single ticket and a query
 * for the list.
 */
#pragma once

#include <vector>

#include "network/records/Items.h"
#include "world/mediators/Mediator.h"

namespace World {

using TicketBagResponse = Delegate<void(const std::vector<Types::Ticket>& ticketList)>;

// The player's tickets, from the servers.
struct TicketBagMediator : NetworkMediator {
    Event<const Types::Ticket&> NotifyObtainTicket;
    Query<void(TicketBagResponse, FailedResponse)> RequestTicketBag;
};

}
