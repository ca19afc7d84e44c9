#pragma once

#include <vector>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace World {

using TalkListResponse = Delegate<void(const std::vector<Types::ChatRoom>& rooms)>;
using TalkHistoryResponse =
    Delegate<void(bool undisplayableMessageExists, const std::vector<ChatSubstance>& messages)>;
// Comes also for what was refused, and for what may have been read though no answer came.
using TalkSendMessageResponse = Delegate<void(Types::ChatResult)>;
inline constexpr Types::ChatResult UnansweredPost{-1};

}
