#include "world/mediators/talk/TalkProvider.h"

#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"

namespace World {

using namespace Types;

void TalkProvider::KeepOnChatServer(Delegate<Subscription()> subscribe) {
    const auto present = std::make_shared<Subscription>(subscribe());
    Keep(Network::ChatServer::Instance().OnConnected.Add([=] { *present = subscribe(); }));
}

Delegate<void(const int64_t&, const ChatMessage&)> TalkProvider::Telling(
    TalkType type, const Event<int64_t, const ChatSubstance&>& event) {
    return [type, &event](int64_t roomId, const ChatMessage& message) {
        if (!event.Empty()) event.Raise(roomId, ChatSubstance::From(message, {type, roomId}));
    };
}

Delegate<void(bool, std::vector<ChatMessage>)> TalkProvider::History(TalkValue room,
                                                                     TalkHistoryResponse success) {
    return [=](bool undisplayableMessageExists, const std::vector<ChatMessage>& messages) {
        std::vector<ChatSubstance> items;
        for (const ChatMessage& message : messages) items.push_back(ChatSubstance::From(message, room));
        success(undisplayableMessageExists, items);
    };
}

TalkSendMessageResponse TalkProvider::Logging(const char* failureLine, TalkSendMessageResponse response) {
    return [=](ChatResult result) {
        if (result != ChatResult::Success) Log::Error(Format(failureLine, result));
        response(result);
    };
}

}
