#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "foundation/bytes/Hashing.h"
#include "network/engine/Contract.h"
#include "network/engine/IdGenerator.h"
#include "network/records/TcpCodec.h"
#include "platform/core/Request.h"

// A protocol family is a table of messages, one line for each: its name, what it carries there, and what
// comes back. The same table serves both ends; `Side` says which one reads it:
//
//     template <class Side>
//     struct GiftProtocol : Side::Family {
//         FAMILY(Gift, 0x3195D730);
//         REQUEST(Receive, (std::vector<int64_t> giftIds), (ReceiveResultCode result, bool giftExists));
//         NOTIFICATION(Deliver, (int64_t giftId));
//     };
//
// The game sends with gift.SendReceiveRequest(ids, callback), or awaits the same call without a callback, and
// hears with gift.OnDeliverNotification.Add(…).
#define FAMILY(Word, Id) \
    Word##Protocol() : Side::Family(#Word, Id) {}

#define REQUEST(Name, Arguments, Results) \
    typename Side::template Request<void Arguments, void Results> Send##Name##Request { *this, #Name }

// The game knows the answer, but never asks.
#define ANSWER_ONLY(Name, Results) \
    typename Side::template AnswerOnly<void Results> Name##Response { *this, #Name }

#define NOTIFICATION(Name, Fields) \
    typename Side::template Notification<void Fields> On##Name##Notification { *this, #Name }

// The server asks, the game answers.
#define SERVER_REQUEST(Name, Fields, Answer) \
    typename Side::template ServerRequest<void Fields, void Answer> On##Name##Request { *this, #Name }

namespace Network {

using ixengine::foundation::CircularBuffer;

// The number of a message within its family. Ending is "_Request", "_Response" or "_Notification".
inline uint32_t FunctionId(std::string_view name, std::string_view ending) {
    return Foundation::CRC32::GetCrc32("FUNCTION_ID_" + std::string(name) + std::string(ending));
}

// A message with exactly the room that its fields need.
template <class... Fields>
CircularBuffer Encode(uint32_t functionId, const int64_t* requestId, const Fields&... fields) {
    const int32_t size = Types::GetActualSize(functionId) + (requestId ? 8 : 0);
    CircularBuffer message((size + ... + Types::GetActualSize(fields)));
    Types::Push(message, functionId);
    if (requestId) Types::Push(message, *requestId);
    (Types::Push(message, fields), ...);
    return message;
}

template <class... Fields>
std::tuple<Fields...> Decode(CircularBuffer& from) {
    std::tuple<Fields...> fields;
    std::apply([&](Fields&... field) { (Types::Pop(field, from), ...); }, fields);
    return fields;
}

class ClientFamily;

// What the game can receive: one for each function id of a family.
class ClientMessage {
  public:
    ClientMessage(const ClientMessage&) = delete;

    // Reads the whole message before anybody hears of it.
    virtual void Receive(CircularBuffer& from) = 0;
    virtual void Clear() {}
    virtual void Withdraw(int64_t) {}

  protected:
    ClientMessage(ClientFamily& family, std::string_view name, std::string_view ending);
    ~ClientMessage() = default;

    template <class... Fields>
    std::tuple<Fields...> Read(CircularBuffer& from) const {
        try {
            return Decode<Fields...>(from);
        } catch (...) {
            Unreadable();
        }
    }
    [[noreturn]] void Unreadable() const;

    ClientFamily& _family;
    const uint32_t _functionId;
    const std::string_view _name, _ending;  // literals of the table
};

// Withdraws the callback of a request that was sent: its answer is then dropped. Letting go of the handle
// withdraws nothing.
class ResponseCallbackDisposable {
  public:
    ResponseCallbackDisposable() = default;
    ResponseCallbackDisposable(ClientFamily& family, int64_t requestId);
    void Dispose();

  private:
    ClientFamily* _family = nullptr;
    Platform::Life _life;
    int64_t _requestId = 0;
};

// The game's end of a family. It lives as long as the program and goes from one connection to the next.
class ClientFamily : public ixengine::network::connection::Contract {
  public:
    ClientFamily(std::string_view word, uint32_t id) : Contract(id), Word(word) {}

    const std::string Word;
    static constexpr double LongestAnswer = 30;  // seconds

    // The function id, as a decimal number, of a message that is unknown or can't be read.
    Platform::Event<const std::string&> OnUnknownMessage;

    void ReceiveSendDataMessage(ixengine::network::channel::TransactionData& data) override;

    int64_t GenerateRequestId() { return _requestIds.Generate(); }

    // Nobody hears this family's notifications any more until somebody adds himself again.
    void ClearNotificationListener();

  private:
    friend class ClientMessage;
    friend class ResponseCallbackDisposable;
    template <class, class>
    friend class ClientRequest;
    template <class, class>
    friend class ClientServerRequest;

    // Tells whether the connection that the family has now has ended.
    Platform::Delegate<bool()> LinkIsLost() const;

    // Whether the answer to this request is awaited; each is taken once.
    bool TakeWaiting(int64_t requestId, ClientMessage& by);

    std::unordered_map<uint32_t, ClientMessage*> _messages;
    std::unordered_map<int64_t, ClientMessage*> _waiting;
    ixengine::foundation::IdGenerator _requestIds{0};
};

template <class Arguments, class Results>
class ClientRequest;

template <class... Arguments, class... Results>
class ClientRequest<void(Arguments...), void(Results...)> final : public ClientMessage {
  public:
    using Callback = Platform::Delegate<void(Results...)>;

    ClientRequest(ClientFamily& family, std::string_view name)
        : ClientMessage(family, name, "_Response"), _requestFunctionId(FunctionId(name, "_Request")) {}

    // The callback runs once, with the answer; never, if the link is lost before.
    ResponseCallbackDisposable operator()(const std::type_identity_t<Arguments>&... arguments,
                                          Callback callback) {
        const int64_t id = _family.GenerateRequestId();
        _family.Send(Encode(_requestFunctionId, &id, arguments...));
        _callbacks.emplace(id, std::move(callback));
        _family._waiting.emplace(id, this);
        return ResponseCallbackDisposable(_family, id);
    }

    // To be awaited. The answer fails when it takes too long or the link is lost.
    [[nodiscard]] auto operator()(const std::type_identity_t<Arguments>&... arguments) {
        Platform::Reply<Results...> reply;
        if (_family.GetConnection()) (*this)(arguments..., reply.Callback());
        return std::move(reply).Within(ClientFamily::LongestAnswer).Unless(_family.LinkIsLost());
    }

    void Receive(CircularBuffer& from) override {
        auto [id, results] =
            Read<int64_t, std::tuple<Results...>>(from, std::index_sequence_for<Results...>());
        if (id == -1 || !_family.TakeWaiting(id, *this)) return;
        const Callback callback = std::move(_callbacks.extract(id).mapped());
        std::apply(callback, std::move(results));
    }
    void Withdraw(int64_t requestId) override { _callbacks.erase(requestId); }

  private:
    template <class Id, class Tuple, size_t... I>
    std::pair<Id, Tuple> Read(CircularBuffer& from, std::index_sequence<I...>) const {
        auto all = ClientMessage::Read<Id, Results...>(from);
        return {std::get<0>(all), Tuple(std::move(std::get<I + 1>(all))...)};
    }

    const uint32_t _requestFunctionId;
    std::unordered_map<int64_t, Callback> _callbacks;
};

template <class Results>
class ClientAnswerOnly;

template <class... Results>
class ClientAnswerOnly<void(Results...)> final : public ClientMessage {
  public:
    ClientAnswerOnly(ClientFamily& family, std::string_view name)
        : ClientMessage(family, name, "_Response") {}
    void Receive(CircularBuffer& from) override { Read<int64_t, Results...>(from); }
};

template <class Fields>
class ClientNotification;

template <class... Fields>
class ClientNotification<void(Fields...)> final : public ClientMessage {
  public:
    ClientNotification(ClientFamily& family, std::string_view name)
        : ClientMessage(family, name, "_Notification") {}

    [[nodiscard]] Platform::Subscription Add(typename Platform::Event<const Fields&...>::Handler handler) {
        return _event.Add(std::move(handler));
    }
    void Remove(const typename Platform::Event<const Fields&...>::Handler& handler) {
        _event.Remove(handler);
    }

    void Receive(CircularBuffer& from) override {
        const auto fields = Read<Fields...>(from);
        std::apply([this](const Fields&... field) { _event.Raise(field...); }, fields);
    }
    void Clear() override { _event.Clear(); }

  private:
    Platform::Event<const Fields&...> _event;
};

template <class Fields, class Answer>
class ClientServerRequest;

template <class... Fields, class... Answer>
class ClientServerRequest<void(Fields...), void(Answer...)> final : public ClientMessage {
  public:
    ClientServerRequest(ClientFamily& family, std::string_view name)
        : ClientMessage(family, name, "_Request"), _answerFunctionId(FunctionId(name, "_Response")) {}

    // May be called later, or never. It does nothing once the family is gone.
    using Responder = Platform::Delegate<void(int64_t requestId, const Answer&...)>;
    // Without one the request is read and dropped.
    Platform::Delegate<void(int64_t requestId, const Fields&..., Responder sendResponse)> Handler;

    void SendResponse(int64_t requestId, const Answer&... answer) {
        _family.Send(Encode(_answerFunctionId, &requestId, answer...));
    }

    void Receive(CircularBuffer& from) override {
        const auto fields = Read<int64_t, Fields...>(from);
        const Responder respond = Platform::WhileAlive(
            _family, [this](int64_t id, const Answer&... answer) { SendResponse(id, answer...); });
        std::apply([&](int64_t id, const Fields&... field) { Handler(id, field..., respond); }, fields);
    }

  private:
    const uint32_t _answerFunctionId;
};

// The game's reading of the tables.
struct ClientSide {
    using Family = ClientFamily;
    template <class Arguments, class Results>
    using Request = ClientRequest<Arguments, Results>;
    template <class Results>
    using AnswerOnly = ClientAnswerOnly<Results>;
    template <class Fields>
    using Notification = ClientNotification<Fields>;
    template <class Fields, class Answer>
    using ServerRequest = ClientServerRequest<Fields, Answer>;
};

}
