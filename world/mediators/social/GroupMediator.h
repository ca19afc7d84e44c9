/*
 * Declares what can be asked about groups and how the answers come back. GroupRequests holds the
 * slots whose signatures are the same for GroupMediator, which faces the servers, and for
 * GroupCacheMediator, which inherits them too. Slots that differ between the two stay out of the
 * base: GroupMediator's list queries need a characterId, and its accept request takes a group id
 * where the cache takes a whole Group.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// None where the group is gone.
using GroupGetResponse =
    Delegate<void(const std::optional<Types::Group>&, const std::vector<int64_t>& characterIds)>;
using GroupListResponse = Delegate<void(const std::vector<Types::Group>&)>;
using GroupCreateResponse =
    Delegate<void(const Types::Group&, const std::vector<int64_t>& failedCharacterIds)>;
using GroupUpdateResponse = Delegate<void(const Types::Group&)>;
using GroupInviteResponse = Delegate<void(const std::vector<int64_t>& failedCharacterIds)>;
using GroupInvitationListResponse = Delegate<void(const std::vector<Types::Group>& invitations)>;

// What the group engine's two sides have in common. An invitation is the group that invites. What nobody
// waits for is asked quietly: only its asker hears of a failure.
struct GroupRequests {
    // The quiet twin has the same signature, so a caller can switch between them without changing
    // its handlers.
    Query<void(int64_t groupId, GroupGetResponse, FailedResponse)> RequestGroupGet, RequestGroupGetQuietly;
    // Success can be partial: inviting 4, 5 and 6 may create the group and still return 5 in
    // failedCharacterIds.
    Request<void(const std::string& name, const std::string& comment, int64_t groupIconId,
                 const std::vector<int64_t>& characterIds, GroupCreateResponse,
                 Failed<Types::GroupCreateResultCode>)>
        RequestGroupCreate;
    // What is absent stays as it is.
    Request<void(int64_t groupId, const std::optional<std::string>& name,
                 const std::optional<std::string>& comment, std::optional<int64_t> groupIconId,
                 GroupUpdateResponse, Failed<Types::GroupUpdateResultCode>)>
        RequestGroupUpdate;
    // Answers with the ids that could not be invited, so success alone does not mean that everyone
    // was.
    Request<void(int64_t groupId, const std::vector<int64_t>& characterIds, GroupInviteResponse,
                 FailedResponse)>
        RequestGroupInvite;
    Request<void(int64_t groupId, SuccessResponse, FailedResponse)> RequestGroupLeave;
    Request<void(int64_t groupId, SuccessResponse, Failed<Types::GroupInvitationRejectResultCode>)>
        RequestGroupInvitationReject;
};

// Groups, on the servers.
struct GroupMediator : UIMediator, GroupRequests {
    Event<const Types::Group&> NotifyGroupInvite;

    Query<void(int64_t characterId, GroupListResponse, FailedResponse)> RequestGroupList;
    Query<void(int64_t characterId, TalkListResponse, FailedResponse)> RequestGroupTalkList,
        RequestGroupTalkListQuietly;
    Query<void(int64_t characterId, GroupInvitationListResponse, FailedResponse)> RequestGroupInvitationList;
    Request<void(int64_t groupId, SuccessResponse, Failed<Types::GroupInvitationAcceptResultCode>)>
        RequestGroupInvitationAccept;
};

}
