/*
 * Lets a caller list the player's direct rooms without naming a character, ask for a room with
 * somebody and hear of joined rooms.
 */
#pragma once

#include <cstdint>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

using DirectTalkCacheCreateResponse = Delegate<void(bool exists)>;

// The player's rooms for direct talk, for the screens.
struct DirectTalkRoomCacheMediator : UIMediator {
    Event<const Types::ChatRoom&> NotifyDirectTalkJoinHandler;
    // Success brings only the bool, not the room.
    Request<void(int64_t targetCharacterId, DirectTalkCacheCreateResponse, LogicFailedResponse)>
        RequestDirectTalkCreate;
    Query<void(TalkListResponse, LogicFailedResponse)> RequestDirectTalkList;
};

}
