#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/talk/GroupTalkMediator.h"
#include "world/mediators/talk/TalkProvider.h"

namespace World {
namespace {

using namespace Network;
using namespace Types;

auto& Protocol() { return ChatServer::Instance().GroupChatProtocol(); }

class GroupTalkProvider : public TalkProvider {
  public:
    explicit GroupTalkProvider(GroupTalkMediator& mediator) {
        mediator.RequestGroupTalkHistory = OnReceiveGroupTalkHistoryRequest;
        mediator.RequestGroupTalk = OnReceiveGroupTalkRequest;
        KeepOnChatServer([&] {
            return Protocol().OnGroupChatNotification.Add(Telling(TalkType::Group, mediator.NotifyGroupTalk));
        });
    }

  private:
    static void OnReceiveGroupTalkHistoryRequest(int64_t roomId, TalkHistoryResponse success) {
        Protocol().SendGroupChatHistoryRequest(roomId, History({TalkType::Group, roomId}, success));
    }

    static void OnReceiveGroupTalkRequest(int64_t roomId, ChatMessageType type, const std::string& json,
                                          TalkSendMessageResponse response) {
        Protocol().SendGroupChatRequest(roomId, type, json,
                                        Logging("SendGroupChatRequest Failed : {0}", response));
    }
};
PROVIDER(GroupTalkProvider, GroupTalkMediator);

}
}
