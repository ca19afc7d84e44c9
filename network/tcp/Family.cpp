/*
 * Sorts what arrives for a family to its message objects and keeps account of the requests that
 * still wait for an answer. Each message enters itself in _messages when it is built;
 * ReceiveSendDataMessage finds it by function id and lets it read the rest. _waiting maps a
 * request id to the message that sent it, and an entry leaves by TakeWaiting or Dispose.
 */
#include "network/tcp/Family.h"

#include "network/engine/Connection.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Network {

using namespace ixengine::network;

ClientMessage::ClientMessage(ClientFamily& family, std::string_view name, std::string_view ending)
    : _family(family), _functionId(FunctionId(name, ending)), _name(name), _ending(ending) {
    _family._messages.emplace(_functionId, this);
}

void ClientMessage::Unreadable() const {
    Platform::Log::Error(Platform::Format("Message {0} of {1} can't be read: {2}", _functionId, _family.Word,
                                          std::string(_name).append(_ending)));
    _family.OnUnknownMessage.Raise(std::to_string(_functionId));
    throw IProtocolParseFailedException();
}

ResponseCallbackDisposable::ResponseCallbackDisposable(ClientFamily& family, int64_t requestId)
    : _family(&family), _life(family.GetLife()), _requestId(requestId) {}

void ResponseCallbackDisposable::Dispose() {
    // Emptied first, so a second Dispose does nothing; _life is asked before the family is
    // touched.
    ClientFamily* const family = std::exchange(_family, nullptr);
    if (!family || !_life) return;
    const auto waiting = family->_waiting.find(_requestId);
    if (waiting == family->_waiting.end()) return;
    waiting->second->Withdraw(_requestId);
    family->_waiting.erase(waiting);
}

void ClientFamily::ReceiveSendDataMessage(channel::TransactionData& data) {
    uint32_t functionId;
    data.Payload.Pop(functionId);
    const auto message = _messages.find(functionId);
    if (message == _messages.end()) {
        Platform::Log::Error(Platform::Format("{0} has no message {1}", Word, functionId));
        OnUnknownMessage.Raise(std::to_string(functionId));
        throw UnknownProcedureCallException();
    }
    message->second->Receive(data.Payload);
}

void ClientFamily::ClearNotificationListener() {
    for (const auto& [id, message] : _messages) message->Clear();
}

Platform::Delegate<bool()> ClientFamily::LinkIsLost() const {
    // Bound to the connection of this moment: with none, or once it ends, the request counts as
    // lost, even if the family has moved on to a new one.
    return [link = std::weak_ptr(GetConnection())] {
        const auto connection = link.lock();
        return !connection || !connection->IsEstablished();
    };
}

bool ClientFamily::TakeWaiting(int64_t requestId, ClientMessage& by) {
    const auto waiting = _waiting.find(requestId);
    if (waiting == _waiting.end()) return false;
    ClientMessage* const expected = waiting->second;
    // Removed before the check, so a wrong answer uses the request up as well; its callback is
    // withdrawn and never runs.
    _waiting.erase(waiting);
    if (expected == &by) return true;
    expected->Withdraw(requestId);
    throw Platform::InvalidOperation("The server answered request " + std::to_string(requestId) + " of " +
                                     Word + " with another function's answer");
}

}
