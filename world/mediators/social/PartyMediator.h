/*
 * Describes the party operations and the form of their answers. PartyRequests gathers the slots
 * that PartyMediator, the server side, shares with PartyCacheMediator, the screens' side. The rest
 * have different signatures on each side: here the room and invitation queries take a characterId
 * and accepting takes a party id, while the cache takes a reset flag for invitations and a whole
 * PartyGroup for accepting. Changes come in as events, a new invitation or a new member list.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Chat.h"
#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// None where the party is gone.
using PartyDetailResponse =
    Delegate<void(const std::optional<Types::PartyGroup>&, const std::vector<int64_t>& characterIds)>;
using PartyAffiliationResponse = Delegate<void(const std::optional<Types::PartyGroup>&)>;
using PartyCreateResponse =
    Delegate<void(const Types::PartyGroup&, const std::vector<int64_t>& failedCharacterIds)>;
using PartyUpdateResponse = Delegate<void(const Types::PartyGroup&)>;
using PartyDirectJoinResponse = Delegate<void(const Types::PartyGroup&)>;
using PartyInviteResponse = Delegate<void(const std::vector<int64_t>& failedCharacterIds)>;
using PartyInvitationListResponse = Delegate<void(const std::vector<Types::PartyGroupInvitation>&)>;
using PartyMemberCandidateStatusListResponse =
    Delegate<void(const std::vector<Types::PartyGroupMemberCandidateStatus>&)>;

// What screens ask of the party engine in the same words as it asks the servers. What nobody waits for is
// asked quietly: only its asker hears of a failure.
struct PartyRequests {
    Query<void(int64_t partyId, PartyDetailResponse, FailedResponse)> RequestPartyDetail,
        RequestPartyDetailQuietly;
    // Looks a party up by character, where RequestPartyDetail goes by the party's own id. The
    // answer is an optional, so having no party is a normal answer and not a failure.
    Query<void(int64_t characterId, PartyAffiliationResponse, FailedResponse)> RequestPartyAffiliation,
        RequestPartyAffiliationQuietly;
    // The ids that could not be invited come back beside the party, so a created party may lack
    // some of those asked.
    Request<void(const std::string& name, const std::string& comment, int64_t partyIconId,
                 const std::vector<int64_t>& characterIds, Types::PartyGroupRecruitmentState,
                 PartyCreateResponse, Failed<Types::PartyGroupCreateResultCode>)>
        RequestPartyCreate;
    // What is absent stays as it is.
    Request<void(int64_t partyId, const std::optional<std::string>& name,
                 const std::optional<std::string>& comment, std::optional<int64_t> partyIconId,
                 std::optional<Types::PartyGroupRecruitmentState>, PartyUpdateResponse,
                 Failed<Types::PartyGroupUpdateResultCode>)>
        RequestPartyUpdate;
    Request<void(int64_t partyId, const std::vector<int64_t>& characterIds, PartyInviteResponse,
                 FailedResponse)>
        RequestPartyInvite;
    Request<void(int64_t partyId, SuccessResponse, FailedResponse)> RequestPartyLeave;
    // Takes a batch, so several invitations can be turned down in one request, unlike the group
    // counterpart, which takes one group id.
    Request<void(const std::vector<Types::PartyGroupInvitationRejectionRequest>&, SuccessResponse,
                 FailedResponse)>
        RequestPartyInvitationReject;
    // Hands back the party joined, which RequestPartyInvitationAccept doesn't.
    Request<void(int64_t partyId, PartyDirectJoinResponse, Failed<Types::PartyGroupJoinResultCode>)>
        RequestPartyDirectJoin;
    Query<void(int64_t characterId, const std::vector<int64_t>& targetCharacterIds,
               PartyMemberCandidateStatusListResponse, FailedResponse)>
        RequestPartyMemberCandidateStatusList;
};

// Parties, on the servers.
struct PartyMediator : NetworkMediator, PartyRequests {
    Event<const Types::PartyGroupInvitation&> NotifyPartyInvite;
    // Carries ids, not a PartyGroup, so a listener that needs the party has to look it up by
    // partyId.
    Event<int64_t /*partyId*/, const std::vector<int64_t>& /*memberIds*/> NotifyPartyMemberUpdate;

    // The party's one room, or none.
    Query<void(int64_t characterId, TalkListResponse, FailedResponse)> RequestPartyTalkList;
    Query<void(int64_t characterId, PartyInvitationListResponse, FailedResponse)> RequestPartyInvitationList;
    Request<void(int64_t partyId, SuccessResponse, Failed<Types::PartyGroupInvitationAcceptResultCode>)>
        RequestPartyInvitationAccept;
};

}
