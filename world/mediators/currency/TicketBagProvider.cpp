/*
 * Answers ticket list queries over HTTP for the current character, and turns granted item sets
 * into ticket events. The character id is read when the request is made, so it is not tied to the
 * character that was current at construction.
 */
#include "app/session/AccountAgent.h"
#include "network/http/HoldingsEndpoints.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/currency/TicketBagMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveTicketBagRequest(TicketBagResponse success, FailedResponse failed) {
    TicketListRequest({AccountAgent::CurrentCharacterId()}).Send([=](const TicketListResponse& response) {
        if (Succeeded(response, failed, "TicketListRequest Failed : {0}"))
            success(OrEmpty(response.Data->Tickets));
    });
}

struct TicketBagProvider : Provider {
    explicit TicketBagProvider(TicketBagMediator& mediator) {
        mediator.RequestTicketBag = OnReceiveTicketBagRequest;
        // One event goes out per ticket, with its state after the grant and not the difference.
        Keep(OnObtainedSet([&](const ObtainedItemSet& set) {
            for (const ObtainedTicket& ticket : set.ObtainedTickets)
                mediator.NotifyObtainTicket.Raise(ticket.AfterTicket);
        }));
    }
};
PROVIDER(TicketBagProvider, TicketBagMediator);

}

}
