#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Chat.h"
#include "world/mediators/Provider.h"
#include "world/mediators/talk/ChatSubstance.h"
#include "world/mediators/talk/TalkResponses.h"
#include "world/mediators/talk/TalkValue.h"

namespace World {

// A provider that listens to the chat server, whose link can come and go within one world's life and forgets
// all listeners each time.
class TalkProvider : public Provider {
  protected:
    // Subscribes now, and anew with every link.
    void KeepOnChatServer(Delegate<Subscription()> subscribe);

    // For the messages of a room of this type: a notification's handler, and a history's.
    static Delegate<void(const int64_t&, const Types::ChatMessage&)> Telling(
        TalkType type, const Event<int64_t, const ChatSubstance&>& event);
    static Delegate<void(bool, std::vector<Types::ChatMessage>)> History(TalkValue room,
                                                                         TalkHistoryResponse success);
    // Logs a refusal, and passes every result on.
    static TalkSendMessageResponse Logging(const char* failureLine, TalkSendMessageResponse response);
};

}
