#pragma once

#include <cstdint>
#include <string>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// A party's talk, on the chat server.
struct PartyTalkMediator : UIMediator {
    Event<int64_t /*roomId*/, const ChatSubstance&> NotifyPartyTalk;
    // Always empty: the server keeps none.
    Query<void(int64_t roomId, TalkHistoryResponse)> RequestPartyTalkHistory;
    Request<void(int64_t roomId, Types::ChatMessageType, const std::string& messageJson,
                 TalkSendMessageResponse)>
        RequestPartyTalk;
};

}
