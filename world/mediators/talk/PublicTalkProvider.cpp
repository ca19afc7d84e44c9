/*
 * Passes the three public channels between the mediator and the servers. World and recruitment
 * talk use the chat server, area talk the game server. The constructor binds a posting handler for
 * each channel and relays notifications without converting them, while the handlers send a post
 * and let TellResult report how it went.
 */
#include "network/tcp/ChatsFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/talk/PublicTalkMediator.h"
#include "world/mediators/talk/TalkProvider.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& WorldChat() { return ChatServer::Instance().WorldChatProtocol(); }
auto& RecruitmentChat() { return ChatServer::Instance().RecruitmentChatProtocol(); }
// Only the game server knows who is in the area.
auto& AreaChat() { return GameServer::Instance().ChatProtocol(); }

void OnReceiveWorldTalkRequest(ChatMessageType type, const std::string& json,
                               TalkSendMessageResponse response) {
    // Without a failure line a refusal isn't logged; only the caller hears of it.
    Tasks::Start(TalkProvider::TellResult(WorldChat().SendWorldChatRequest(type, json), response));
}

void OnReceiveAreaTalkRequest(ChatMessageType type, const std::string& json,
                              TalkSendMessageResponse response) {
    Tasks::Start(TalkProvider::TellResult(AreaChat().SendAreaChatRequest(type, json), response));
}

void OnReceiveRecruitmentTalkRequest(ChatMessageType type, const std::string& json,
                                     PartyGroupRecruitmentState state, TalkSendMessageResponse response) {
    Tasks::Start(
        TalkProvider::TellResult(RecruitmentChat().SendRecruitmentChatRequest(type, json, state), response));
}

// TellResult is public so that the free functions above can call it, while KeepOnChatServer is
// protected and has to be used from within a provider.
struct PublicTalkProvider : TalkProvider {
    explicit PublicTalkProvider(PublicTalkMediator& mediator) {
        mediator.RequestWorldTalk = OnReceiveWorldTalkRequest;
        mediator.RequestAreaTalk = OnReceiveAreaTalkRequest;
        mediator.RequestRecruitmentTalk = OnReceiveRecruitmentTalkRequest;
        KeepOnChatServer(
            [&] { return Relay(WorldChat().OnWorldChatNotification, mediator.NotifyWorldTalk); });
        KeepOnChatServer([&] {
            return Relay(RecruitmentChat().OnRecruitmentChatNotification, mediator.NotifyRecruitmentTalk);
        });
        // Subscribed once: this listener hangs on the game server, and it is the chat server's
        // link that forgets listeners when it is renewed.
        Keep(Relay(AreaChat().OnAreaChatNotification, mediator.NotifyAreaTalk));
    }
};
PROVIDER(PublicTalkProvider, PublicTalkMediator);

}

}
