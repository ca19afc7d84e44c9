/*
 * Groups the events and calls for rooms of two characters: hearing of new rooms and messages,
 * listing and creating rooms, reading their history and posting.
 */
#pragma once

#include <cstdint>
#include <string>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/TalkResponses.h"

namespace World {

// Talk between two characters, on the servers.
struct DirectTalkMediator : UIMediator {
    // The first number is a character here but a room in the next event; both are int64_t, so the
    // compiler won't notice a mix-up.
    Event<int64_t /*targetCharacterId*/, const Types::ChatRoom&> NotifyDirectTalkCreate;
    Event<int64_t /*roomId*/, const ChatSubstance&> NotifyDirectTalk;

    Query<void(int64_t characterId, TalkListResponse, FailedResponse)> RequestDirectTalkList;
    // The room itself comes as a notification.
    Request<void(int64_t targetCharacterId, SuccessResponse, FailedResponse)> RequestDirectTalkCreate;
    // Failure comes without a code here, unlike that of the list.
    Query<void(int64_t roomId, TalkHistoryResponse, LogicFailedResponse)> RequestDirectTalkHistory;
    // One delegate hears success and refusal alike, so its result has to be checked.
    Request<void(int64_t roomId, Types::ChatMessageType, const std::string& messageJson,
                 TalkSendMessageResponse)>
        RequestDirectTalk;
};

}
