#pragma once

#include <vector>

#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/social/GroupMediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// The player's groups and invitations, for the screens.
struct GroupCacheMediator : UIMediator, GroupRequests {
    // Of a group that is left and was not known, only the id is told.
    Event<const Types::Group&> NotifyGroupInvite, NotifyGroupReject, NotifyGroupAccept, NotifyGroupCreate,
        NotifyGroupLeave;
    Event<const std::vector<Types::Group>&> NotifyGroups;

    Query<void(GroupListResponse, FailedResponse)> RequestGroupList;
    Query<void(TalkListResponse, FailedResponse)> RequestGroupTalkList, RequestGroupTalkListQuietly;
    Query<void(GroupInvitationListResponse, FailedResponse)> RequestGroupInvitationList;
    Request<void(const Types::Group&, SuccessResponse, Failed<Types::GroupInvitationAcceptResultCode>)>
        RequestGroupInvitationAccept;
};

}
