/*
 * Links PartyMediator to the servers. Lookups are HTTP requests, whereas creating, updating,
 * inviting, joining, leaving and answering invitations go through the TCP party protocol. Each
 * send takes a callback, which tests the reply and then calls success with the unpacked data,
 * rejection being the exception that tests nothing. The provider's constructor fills the slots,
 * then relays two server notices, invitations and member lists, to the mediator's events. No party
 * is remembered here between calls.
 */
#include "network/http/GroupsEndpoints.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SocialFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/social/PartyMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Parties() { return GameServer::Instance().PartyGroupProtocol(); }

using Ids = std::vector<int64_t>;
using Words = std::optional<std::string>;

// Compiles to two functions of one signature, loud and quiet, each fitting a slot in
// PartyRequests.
template <bool IsQuiet>
void OnReceivePartyDetailRequest(int64_t partyId, PartyDetailResponse success, FailedResponse failed) {
    PartyGroupDetailGetRequest request({partyId});
    // Set before Send so that the flag is in place when the request goes out.
    request.IsQuiet = IsQuiet;
    request.Send([=](const PartyGroupDetailGetResponse& response) {
        // A reply without a party is a success with an empty optional, so callers must test the
        // optional before use.
        if (Succeeded(response, failed))
            success(IfAny(response.Data->PartyGroup), OrEmpty(response.Data->CharacterIds));
    });
}

template <bool IsQuiet>
void OnReceivePartyAffiliationRequest(int64_t characterId, PartyAffiliationResponse success,
                                      FailedResponse failed) {
    PartyGroupGetRequest request({characterId});
    request.IsQuiet = IsQuiet;
    request.Send([=](const PartyGroupGetResponse& response) {
        // Being in no party is reported the same way, as an empty optional and not through failed.
        if (Succeeded(response, failed)) success(IfAny(response.Data->PartyGroup));
    });
}

void OnReceivePartyTalkListRequest(int64_t characterId, TalkListResponse success, FailedResponse failed) {
    ChatPartyGroupGetRequest({characterId}).Send([=](const ChatPartyGroupGetResponse& response) {
        if (!Succeeded(response, failed)) return;
        // The reply holds at most one room, yet TalkListResponse wants a list, so the list gets
        // one room or none.
        std::vector<ChatRoom> rooms;
        if (response.Data->ChatRoom) rooms.push_back(*response.Data->ChatRoom);
        success(rooms);
    });
}

void OnReceivePartyCreateRequest(const std::string& name, const std::string& comment, int64_t iconId,
                                 const Ids& characterIds, PartyGroupRecruitmentState state,
                                 PartyCreateResponse success, Failed<PartyGroupCreateResultCode> failed) {
    Parties().SendPartyGroupCreateRequest(
        name, comment, iconId, characterIds, state,
        [=](PartyGroupCreateResultCode code, const std::optional<PartyGroup>& party, const Ids& failedIds) {
            // && stops at the first failing test, so *party is reached only with a good code and a
            // party present. failedIds doesn't affect this: asking for 7 and 8 where 8 can't be
            // invited still succeeds, with 8 in the list.
            if (Succeeded(code, failed) && Carries(party, failed)) success(*party, failedIds);
        });
}

void OnReceivePartyUpdateRequest(int64_t partyId, const Words& name, const Words& comment,
                                 std::optional<int64_t> iconId,
                                 std::optional<PartyGroupRecruitmentState> state, PartyUpdateResponse success,
                                 Failed<PartyGroupUpdateResultCode> failed) {
    // Absent optionals are passed on as they are, which keeps a name that was not given distinct
    // from an empty one.
    Parties().SendPartyGroupUpdateRequest(
        partyId, name, comment, iconId, state,
        [=](PartyGroupUpdateResultCode code, const std::optional<PartyGroup>& party) {
            if (Succeeded(code, failed) && Carries(party, failed)) success(*party);
        });
}

void OnReceivePartyInviteRequest(int64_t partyId, const Ids& characterIds, PartyInviteResponse success,
                                 FailedResponse failed) {
    Parties().SendPartyGroupInviteRequest(partyId, characterIds,
                                          [=](PartyGroupInviteResultCode code, const Ids& failedIds) {
                                              // Even if every id is in failedIds, a good code
                                              // leads to success; the caller has to look at the
                                              // list.
                                              if (Succeeded(code, failed)) success(failedIds);
                                          });
}

void OnReceivePartyLeaveRequest(int64_t partyId, SuccessResponse success, FailedResponse failed) {
    Parties().SendPartyGroupLeaveRequest(partyId, [=](int64_t code) {
        if (Succeeded(code, failed)) success();
    });
}

void OnReceivePartyInvitationAcceptRequest(int64_t partyId, SuccessResponse success,
                                           Failed<PartyGroupInvitationAcceptResultCode> failed) {
    // The party in the reply is ignored, as the accept slot promises no party;
    // OnReceivePartyDirectJoin does pass its party on.
    Parties().SendPartyGroupInvitationAcceptRequest(
        partyId, [=](PartyGroupInvitationAcceptResultCode code, const std::optional<PartyGroup>&) {
            if (Succeeded(code, failed)) success();
        });
}

void OnReceivePartyInvitationRejectRequest(const std::vector<PartyGroupInvitationRejectionRequest>& targets,
                                           SuccessResponse success, FailedResponse) {
    // The send takes success itself and gives no code to test. The unnamed FailedResponse keeps
    // this function's signature equal to that of the slot.
    Parties().SendPartyGroupInvitationRejectRequest(targets, success);
}

void OnReceivePartyInvitationListRequest(int64_t characterId, PartyInvitationListResponse success,
                                         FailedResponse failed) {
    PartyGroupInvitationListRequest({characterId})
        .Send([=](const PartyGroupInvitationListResponse& response) {
            // Invitations go out as whole records, unlike those of groups, which are reduced to
            // the inviting group.
            if (Succeeded(response, failed)) success(OrEmpty(response.Data->PartyGroupInvitations));
        });
}

void OnReceivePartyDirectJoin(int64_t partyId, PartyDirectJoinResponse success,
                              Failed<PartyGroupJoinResultCode> failed) {
    Parties().SendPartyGroupJoinRequest(
        partyId, [=](PartyGroupJoinResultCode code, const std::optional<PartyGroup>& party) {
            // Joining counts as done here only if the party came with the code, since success
            // needs it.
            if (Succeeded(code, failed) && Carries(party, failed)) success(*party);
        });
}

void OnReceivePartyMemberCandidateStatusListRequest(int64_t characterId, const Ids& targetIds,
                                                    PartyMemberCandidateStatusListResponse success,
                                                    FailedResponse failed) {
    PartyGroupMemberCandidateStatusListRequest({characterId, targetIds})
        .Send([=](const PartyGroupMemberCandidateStatusListResponse& response) {
            if (Succeeded(response, failed)) success(OrEmpty(response.Data->Statuses));
        });
}

struct PartyProvider : Provider {
    explicit PartyProvider(PartyMediator& mediator) {
        mediator.RequestPartyDetail = OnReceivePartyDetailRequest<false>;
        mediator.RequestPartyDetailQuietly = OnReceivePartyDetailRequest<true>;
        mediator.RequestPartyAffiliation = OnReceivePartyAffiliationRequest<false>;
        mediator.RequestPartyAffiliationQuietly = OnReceivePartyAffiliationRequest<true>;
        mediator.RequestPartyTalkList = OnReceivePartyTalkListRequest;
        mediator.RequestPartyCreate = OnReceivePartyCreateRequest;
        mediator.RequestPartyUpdate = OnReceivePartyUpdateRequest;
        mediator.RequestPartyInvite = OnReceivePartyInviteRequest;
        mediator.RequestPartyLeave = OnReceivePartyLeaveRequest;
        mediator.RequestPartyInvitationAccept = OnReceivePartyInvitationAcceptRequest;
        mediator.RequestPartyInvitationReject = OnReceivePartyInvitationRejectRequest;
        mediator.RequestPartyInvitationList = OnReceivePartyInvitationListRequest;
        mediator.RequestPartyDirectJoin = OnReceivePartyDirectJoin;
        mediator.RequestPartyMemberCandidateStatusList = OnReceivePartyMemberCandidateStatusListRequest;
        // The arguments of both notices fit the events as they are, so Relay can forward them
        // without a lambda.
        Keep(Relay(Parties().OnPartyGroupInviteNotification, mediator.NotifyPartyInvite));
        Keep(Relay(Parties().OnPartyGroupMembersNotification, mediator.NotifyPartyMemberUpdate));
    }
};
PROVIDER(PartyProvider, PartyMediator);

}

}
