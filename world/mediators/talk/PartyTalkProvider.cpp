/*
 * Binds party talk to the party protocol of the chat server: posts run as routines, and incoming
 * messages pass through Telling to the mediator's event. History never touches the network, as the
 * constructor's own lambda answers it.
 */
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/talk/PartyTalkMediator.h"
#include "world/mediators/talk/TalkProvider.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& PartyChat() { return ChatServer::Instance().PartyGroupChatProtocol(); }

class PartyTalkProvider : public TalkProvider {
  public:
    explicit PartyTalkProvider(PartyTalkMediator& mediator) {
        // Success is called within the handler itself, so the caller must be ready for its answer
        // at once. The false says that no undisplayable message exists.
        mediator.RequestPartyTalkHistory = [](int64_t, TalkHistoryResponse success) { success(false, {}); };
        mediator.RequestPartyTalk = OnReceivePartyTalkRequest;
        KeepOnChatServer([&] {
            return PartyChat().OnPartyGroupChatNotification.Add(
                Telling(TalkType::Party, mediator.NotifyPartyTalk));
        });
    }

  private:
    static void OnReceivePartyTalkRequest(int64_t roomId, ChatMessageType type, const std::string& json,
                                          TalkSendMessageResponse response) {
        Tasks::Start(TellResult(PartyChat().SendPartyGroupChatRequest(roomId, type, json), response,
                                "SendPartyChatRequest Failed : {0}"));
    }
};
PROVIDER(PartyTalkProvider, PartyTalkMediator);

}

}
