/*
 * Holds what the talk providers share: subscriptions that outlast a chat link, conversion of
 * incoming messages, and routines that await an answer and hand it to the caller's delegates.
 */
#include "world/mediators/talk/TalkProvider.h"

#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"

namespace World {

using namespace Types;

void TalkProvider::KeepOnChatServer(Delegate<Subscription()> subscribe) {
    // The holder is shared with the OnConnected handler, so a reconnect replaces the old
    // subscription instead of adding a second one.
    const auto present = std::make_shared<Subscription>(subscribe());
    Keep(Network::ChatServer::Instance().OnConnected.Add([=] { *present = subscribe(); }));
}

Delegate<void(const int64_t&, const ChatMessage&)> TalkProvider::Telling(
    TalkType type, const Event<int64_t, const ChatSubstance&>& event) {
    return [type, &event](int64_t roomId, const ChatMessage& message) {
        // Nothing is parsed while nobody listens. The event is held by reference and must outlive
        // the handler.
        if (!event.Empty()) event.Raise(roomId, ChatSubstance::From(message, {type, roomId}));
    };
}

Routine<> TalkProvider::TellResult(Question<int64_t, ChatResult> sent, TalkSendMessageResponse response,
                                   std::string_view failureLine) {
    // Without a link nobody has got it.
    const ChatResult otherwise = sent.Ready() ? ChatResult::InvalidState : UnansweredPost;
    // Moves the question away, so Ready had to be read before. A question already settled without
    // a result gives InvalidState; one that was still open gives UnansweredPost, since the post
    // may have arrived.
    const auto answer = co_await std::move(sent);
    const ChatResult result = answer ? *answer : otherwise;
    if (result != ChatResult::Success && !failureLine.empty()) Log::Error(Format(failureLine, result));
    response(result);
}

Routine<> TalkProvider::TellHistory(Question<int64_t, bool, std::vector<ChatMessage>> asked, TalkValue room,
                                    TalkHistoryResponse success, LogicFailedResponse failed) {
    const auto answer = co_await std::move(asked);
    // The reason for a missing answer isn't passed on.
    if (!answer) co_return failed();
    const auto& [undisplayableMessageExists, messages] = *answer;
    std::vector<ChatSubstance> items;
    for (const ChatMessage& message : messages) items.push_back(ChatSubstance::From(message, room));
    success(undisplayableMessageExists, items);
}

}
