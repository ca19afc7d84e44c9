/*
 * Connects direct talk to three services: the room list comes over HTTP, a new room is asked of
 * the game server, and history and posts go through the chat server. The constructor binds the
 * handlers and subscribes to the chat server's notifications of new rooms and messages, renewing
 * both with each connection. The handlers are static and keep no state; what they need travels in
 * arguments and captures.
 */
#include "network/http/GroupsEndpoints.h"
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/talk/DirectTalkMediator.h"
#include "world/mediators/talk/TalkProvider.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& DirectChat() { return ChatServer::Instance().DirectChatProtocol(); }

class DirectTalkProvider : public TalkProvider {
  public:
    explicit DirectTalkProvider(DirectTalkMediator& mediator) {
        mediator.RequestDirectTalkList = OnReceiveDirectTalkListRequest;
        mediator.RequestDirectTalkCreate = OnReceiveDirectTalkCreateRequest;
        mediator.RequestDirectTalkHistory = OnReceiveDirectTalkHistoryRequest;
        mediator.RequestDirectTalk = OnReceiveDirectTalkRequest;
        // A plain Keep would fall silent after the first reconnect. The lambda is stored and runs
        // again later, so the mediator has to outlive the subscription.
        KeepOnChatServer([&] {
            return Relay(DirectChat().OnDirectChatCreateNotification, mediator.NotifyDirectTalkCreate);
        });
        KeepOnChatServer([&] {
            return DirectChat().OnDirectChatNotification.Add(
                Telling(TalkType::Direct, mediator.NotifyDirectTalk));
        });
    }

  private:
    static void OnReceiveDirectTalkListRequest(int64_t characterId, TalkListResponse success,
                                               FailedResponse failed) {
        // A list missing from a good answer is told as an empty one, not as a failure.
        ChatDirectListRequest({characterId}).Send([=](const ChatDirectListResponse& response) {
            if (Succeeded(response, failed)) success(OrEmpty(response.Data->ChatRooms));
        });
    }

    static void OnReceiveDirectTalkCreateRequest(int64_t targetCharacterId, SuccessResponse success,
                                                 FailedResponse failed) {
        // The answer comes from the game server but the new room is announced by the chat server,
        // and nothing here orders the two.
        GameServer::Instance().ChatProtocol().SendDirectChatCreateRequest(
            targetCharacterId, [=](ChatDirectCreateResultCode code) {
                if (Succeeded(code, failed)) success();
            });
    }

    static void OnReceiveDirectTalkHistoryRequest(int64_t roomId, TalkHistoryResponse success,
                                                  LogicFailedResponse failed) {
        // The room is built from the id that was asked for, so lines of history carry the same
        // TalkValue as live ones from Telling.
        Tasks::Start(TellHistory(DirectChat().SendDirectChatHistoryRequest(roomId),
                                 {TalkType::Direct, roomId}, success, failed));
    }

    static void OnReceiveDirectTalkRequest(int64_t roomId, ChatMessageType type, const std::string& json,
                                           TalkSendMessageResponse response) {
        Tasks::Start(TellResult(DirectChat().SendDirectChatRequest(roomId, type, json), response,
                                "SendDirectChatRequest Failed : {0}"));
    }
};
PROVIDER(DirectTalkProvider, DirectTalkMediator);

}

}
