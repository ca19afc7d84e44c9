/*
 * Carries incoming group messages as an event, and the calls that fetch a room's history and post
 * to it, all by room id.
 */
#pragma once

#include <cstdint>
#include <string>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// A group's talk, on the chat server.
struct GroupTalkMediator : UIMediator {
    Event<int64_t /*roomId*/, const ChatSubstance&> NotifyGroupTalk;
    Query<void(int64_t roomId, TalkHistoryResponse, LogicFailedResponse)> RequestGroupTalkHistory;
    // Refusals reach the same delegate as success.
    Request<void(int64_t roomId, Types::ChatMessageType, const std::string& messageJson,
                 TalkSendMessageResponse)>
        RequestGroupTalk;
};

}
