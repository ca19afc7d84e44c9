#pragma once

#include <vector>

#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/social/PartyMediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// With the parties whose invitations have lapsed.
using PartyCacheInvitationListResponse = Delegate<void(const std::vector<Types::PartyGroupInvitation>&,
                                                       const std::vector<Types::PartyGroup>& losts)>;

// The player's party and invitations, for the screens.
struct PartyCacheMediator : UIMediator, PartyRequests {
    Event<const Types::PartyGroupInvitation&> NotifyPartyInvite;
    // Of a party that is left and was not known, only the id is told.
    Event<const Types::PartyGroup&> NotifyPartyReject, NotifyPartyAccept, NotifyPartyCreate, NotifyPartyLeave;
    // The player's own, by whomever it was changed.
    Event<const Types::PartyGroup&> NotifyPartyUpdate;

    Query<void(PartyAffiliationResponse, FailedResponse)> RequestPartyMyAffiliation;
    Query<void(TalkListResponse, FailedResponse)> RequestPartyTalkList;
    Query<void(bool reset, PartyCacheInvitationListResponse, FailedResponse)> RequestPartyInvitationList;
    Request<void(const Types::PartyGroup&, SuccessResponse,
                 Failed<Types::PartyGroupInvitationAcceptResultCode>)>
        RequestPartyInvitationAccept;
};

}
