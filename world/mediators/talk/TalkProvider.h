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
  public:
    // Whoever asks is answered, also when the link is not there (InvalidState), is lost or stays silent
    // (UnansweredPost). The line is logged for a refusal.
    static Routine<> TellResult(Question<int64_t, Types::ChatResult> sent, TalkSendMessageResponse response,
                                std::string_view failureLine = {});
    static Routine<> TellHistory(Question<int64_t, bool, std::vector<Types::ChatMessage>> asked,
                                 TalkValue room, TalkHistoryResponse success, LogicFailedResponse failed);

  protected:
    // Subscribes now, and anew with every link.
    void KeepOnChatServer(Delegate<Subscription()> subscribe);

    // A handler for the messages of a room of this type.
    static Delegate<void(const int64_t&, const Types::ChatMessage&)> Telling(
        TalkType type, const Event<int64_t, const ChatSubstance&>& event);
};

}
