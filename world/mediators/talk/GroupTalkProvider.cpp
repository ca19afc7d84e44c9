/*
 * Binds group talk to the group protocol of the chat server. The constructor sets the two request
 * handlers and subscribes to incoming messages, which Telling turns into chat lines before they
 * reach the mediator's event. History and posts run as routines that report through the caller's
 * delegates.
 */
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/talk/GroupTalkMediator.h"
#include "world/mediators/talk/TalkProvider.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& GroupChat() { return ChatServer::Instance().GroupChatProtocol(); }

class GroupTalkProvider : public TalkProvider {
  public:
    explicit GroupTalkProvider(GroupTalkMediator& mediator) {
        mediator.RequestGroupTalkHistory = OnReceiveGroupTalkHistoryRequest;
        mediator.RequestGroupTalk = OnReceiveGroupTalkRequest;
        // Runs again on each new connection, so the mediator it refers to has to live as long as
        // the subscription.
        KeepOnChatServer([&] {
            return GroupChat().OnGroupChatNotification.Add(
                Telling(TalkType::Group, mediator.NotifyGroupTalk));
        });
    }

  private:
    static void OnReceiveGroupTalkHistoryRequest(int64_t roomId, TalkHistoryResponse success,
                                                 LogicFailedResponse failed) {
        Tasks::Start(TellHistory(GroupChat().SendGroupChatHistoryRequest(roomId), {TalkType::Group, roomId},
                                 success, failed));
    }

    static void OnReceiveGroupTalkRequest(int64_t roomId, ChatMessageType type, const std::string& json,
                                          TalkSendMessageResponse response) {
        // The line is logged with the result for anything but Success; the caller is told either
        // way.
        Tasks::Start(TellResult(GroupChat().SendGroupChatRequest(roomId, type, json), response,
                                "SendGroupChatRequest Failed : {0}"));
    }
};
PROVIDER(GroupTalkProvider, GroupTalkMediator);

}

}
