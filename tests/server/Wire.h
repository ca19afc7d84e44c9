#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "network/records/Quests.h"
#include "network/tcp/Family.h"

// The protocol families as a test reads them: a request steps the loop until its answer is there, and a
// notification keeps all that came.
namespace Wire {

using Network::CircularBuffer;

// Steps the loop, the servers and all games. False where it does not come true in this time.
bool StepUntil(const std::function<bool()>& condition, double seconds = 5);
void Pass(double seconds);

struct Family : ixengine::network::connection::Contract {
    Family(std::string_view word, uint32_t id) : Contract(id), Word(word) {}
    using Contract::Send;
    void ReceiveSendDataMessage(ixengine::network::channel::TransactionData& data) override;

    const std::string Word;
    // By function id. Each answers with what to note of its message.
    std::map<uint32_t, std::function<std::string(CircularBuffer&)>> Readers;
    std::vector<std::string>* Notes = nullptr;
};

template <class Arguments, class Results>
class Request;

template <class... Arguments, class... Results>
class Request<void(Arguments...), void(Results...)> {
  public:
    Request(Family& family, std::string_view name)
        : _family(family), _id(Network::FunctionId(name, "_Request")) {
        family.Readers[Network::FunctionId(name, "_Response")] = [this](CircularBuffer& from) {
            Network::Decode<int64_t>(from);
            _answer = Network::Decode<Results...>(from);
            return "answer";
        };
    }

    // One result comes by itself, several as a tuple. What was sent along with the answer has come too.
    auto operator()(const Arguments&... arguments) {
        const int64_t requestId = 1;
        _answer.reset();
        _family.Send(Network::Encode(_id, &requestId, arguments...));
        StepUntil([&] { return _answer.has_value(); });
        if constexpr (sizeof...(Results) == 1) {
            return std::get<0>(_answer.value());
        } else {
            return _answer.value();
        }
    }

  private:
    Family& _family;
    const uint32_t _id;
    std::optional<std::tuple<Results...>> _answer;
};

template <class Fields>
struct Notification;

template <class... Fields>
struct Notification<void(Fields...)> {
    Notification(Family& family, std::string_view name) {
        const bool isAmbiguous =
            name == "StatusUpdate" || name == "Update" || name == "Deck" || name == "List";
        const std::string note = (isAmbiguous ? family.Word + "." : "") + std::string(name);
        family.Readers[Network::FunctionId(name, "_Notification")] = [this, note](CircularBuffer& from) {
            All.push_back(Network::Decode<Fields...>(from));
            if constexpr (std::is_same_v<void(Fields...), void(int64_t, Types::QuestState)>) {
                return Platform::NameOf(Last<1>());
            } else {
                return note;
            }
        };
    }

    template <size_t Field = 0>
    const auto& Last() const {
        return std::get<Field>(All.at(All.size() - 1));
    }

    std::vector<std::tuple<Fields...>> All;
};

template <class...>
struct Unused {
    Unused(Family&, std::string_view) {}
};

struct Side {
    using Family = Wire::Family;
    template <class Arguments, class Results>
    using Request = Wire::Request<Arguments, Results>;
    template <class Fields>
    using Notification = Wire::Notification<Fields>;
    template <class Results>
    using AnswerOnly = Unused<Results>;
    template <class Fields, class Answer>
    using ServerRequest = Unused<Fields, Answer>;
};

using Families = std::vector<std::unique_ptr<Family>>;

// Adds a family and all of its messages. Each table has a .cpp file of its own for this, in families/.
template <template <class> class Protocol>
Protocol<Side>& Make(Families& families);

}
