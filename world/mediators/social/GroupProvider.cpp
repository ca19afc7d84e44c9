/*
 * Carries out GroupMediator's requests by two routes: reads of groups, rooms and invitations go
 * out as HTTP requests, and changes go through the TCP group protocol. Either way a function
 * sends, and its callback checks the reply before it unpacks data for success; the check is given
 * failed for the other case. GroupProvider's constructor fills the slots and subscribes to the
 * server's invitation notice, the one message here that arrives unasked.
 */
#include "network/http/GroupsEndpoints.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SocialFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/social/GroupMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Groups() { return GameServer::Instance().GroupProtocol(); }

using Ids = std::vector<int64_t>;
using Words = std::optional<std::string>;

// Quietness is a template argument, not a parameter, so that both instances keep the signature of
// the mediator's slots.
template <bool IsQuiet>
void OnReceiveGroupGetRequest(int64_t groupId, GroupGetResponse success, FailedResponse failed) {
    GroupGetRequest request({groupId});
    request.IsQuiet = IsQuiet;
    // Network:: is required: the bare name means the delegate type in GroupMediator.h, as in the
    // success parameter.
    request.Send([=](const Network::GroupGetResponse& response) {
        // IfAny and OrEmpty cover a reply without a group or ids: it still counts as success, with
        // no group and an empty list.
        if (Succeeded(response, failed))
            success(IfAny(response.Data->Group), OrEmpty(response.Data->CharacterIds));
    });
}

void OnReceiveGroupListRequest(int64_t characterId, GroupListResponse success, FailedResponse failed) {
    GroupListRequest({characterId}).Send([=](const Network::GroupListResponse& response) {
        if (Succeeded(response, failed)) success(OrEmpty(response.Data->Groups));
    });
}

template <bool IsQuiet>
void OnReceiveGroupTalkListRequest(int64_t characterId, TalkListResponse success, FailedResponse failed) {
    ChatGroupListRequest request({characterId});
    request.IsQuiet = IsQuiet;
    request.Send([=](const ChatGroupListResponse& response) {
        if (Succeeded(response, failed)) success(OrEmpty(response.Data->ChatRooms));
    });
}

void OnReceiveGroupCreateRequest(const std::string& name, const std::string& comment, int64_t iconId,
                                 const Ids& characterIds, GroupCreateResponse success,
                                 Failed<GroupCreateResultCode> failed) {
    Groups().SendGroupCreateRequest(
        name, comment, iconId, characterIds,
        [=](GroupCreateResultCode code, const std::optional<Group>& group, const Ids& failedIds) {
            // The order matters: the code is tested first, then Carries checks that a group came,
            // and only then is group dereferenced. Ids that failed don't make the call fail; with
            // 4, 5 and 6 invited and 5 refused, success gets the group and a list holding 5.
            if (Succeeded(code, failed) && Carries(group, failed)) success(*group, failedIds);
        });
}

void OnReceiveGroupUpdateRequest(int64_t groupId, const Words& name, const Words& comment,
                                 std::optional<int64_t> iconId, GroupUpdateResponse success,
                                 Failed<GroupUpdateResultCode> failed) {
    Groups().SendGroupUpdateRequest(groupId, name, comment, iconId,
                                    [=](GroupUpdateResultCode code, const std::optional<Group>& group) {
                                        // A good code without a group still ends without success,
                                        // because the caller is promised the updated group.
                                        if (Succeeded(code, failed) && Carries(group, failed))
                                            success(*group);
                                    });
}

void OnReceiveGroupInviteRequest(int64_t groupId, const Ids& characterIds, GroupInviteResponse success,
                                 FailedResponse failed) {
    Groups().SendGroupInviteRequest(groupId, characterIds,
                                    [=](GroupInviteResultCode code, const Ids& failedIds) {
                                        // No group is expected back, so the code alone decides; a
                                        // reply with failedIds still counts as success.
                                        if (Succeeded(code, failed)) success(failedIds);
                                    });
}

void OnReceiveGroupLeaveRequest(int64_t groupId, SuccessResponse success, FailedResponse failed) {
    Groups().SendGroupLeaveRequest(groupId, [=](int64_t code) {
        if (Succeeded(code, failed)) success();
    });
}

void OnReceiveGroupInvitationAcceptRequest(int64_t groupId, SuccessResponse success,
                                           Failed<GroupInvitationAcceptResultCode> failed) {
    // The reply may bring the group, but it is left unnamed: SuccessResponse takes no argument.
    Groups().SendGroupInvitationAcceptRequest(
        groupId, [=](GroupInvitationAcceptResultCode code, const std::optional<Group>&) {
            if (Succeeded(code, failed)) success();
        });
}

void OnReceiveGroupInvitationRejectRequest(int64_t groupId, SuccessResponse success,
                                           Failed<GroupInvitationRejectResultCode> failed) {
    Groups().SendGroupInvitationRejectRequest(groupId, [=](GroupInvitationRejectResultCode code) {
        if (Succeeded(code, failed)) success();
    });
}

void OnReceiveGroupInvitationListRequest(int64_t characterId, GroupInvitationListResponse success,
                                         FailedResponse failed) {
    GroupInvitationListRequest({characterId}).Send([=](const Network::GroupInvitationListResponse& response) {
        if (!Succeeded(response, failed)) return;
        // Unwraps each invitation to its inviting group, in the order received. Without any
        // invitations, success gets an empty list.
        std::vector<Group> groups;
        for (const GroupInvitation& invitation : OrEmpty(response.Data->GroupInvitations))
            groups.push_back(invitation.Group);
        success(groups);
    });
}

struct GroupProvider : Provider {
    explicit GroupProvider(GroupMediator& mediator) {
        mediator.RequestGroupGet = OnReceiveGroupGetRequest<false>;
        mediator.RequestGroupGetQuietly = OnReceiveGroupGetRequest<true>;
        mediator.RequestGroupList = OnReceiveGroupListRequest;
        mediator.RequestGroupTalkList = OnReceiveGroupTalkListRequest<false>;
        mediator.RequestGroupTalkListQuietly = OnReceiveGroupTalkListRequest<true>;
        mediator.RequestGroupCreate = OnReceiveGroupCreateRequest;
        mediator.RequestGroupUpdate = OnReceiveGroupUpdateRequest;
        mediator.RequestGroupInvite = OnReceiveGroupInviteRequest;
        mediator.RequestGroupLeave = OnReceiveGroupLeaveRequest;
        mediator.RequestGroupInvitationAccept = OnReceiveGroupInvitationAcceptRequest;
        mediator.RequestGroupInvitationReject = OnReceiveGroupInvitationRejectRequest;
        mediator.RequestGroupInvitationList = OnReceiveGroupInvitationListRequest;
        // The lambda holds the mediator by reference, so the mediator must live as long as this
        // subscription.
        Keep(Groups().OnGroupInviteNotification.Add([&](const GroupInvitation& invitation) {
            Log::Info("[OnReceiveGroupInviteNotification] " + invitation.Group.Name);
            // Just the group goes out, in line with the invitation list above, so listeners don't
            // see the rest of the invitation.
            mediator.NotifyGroupInvite.Raise(invitation.Group);
        }));
    }
};
PROVIDER(GroupProvider, GroupMediator);

}

}
