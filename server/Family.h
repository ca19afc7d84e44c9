#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "network/tcp/Family.h"
#include "platform/core/Enum.h"

// The protocol families, read from the servers' end. What a game can ask is answered by a handler, which
// takes who asks, what was asked and, to fill in, the answer:
//
//     game.Emotion->SendUseEmotionRequest.Serve(
//         [](Hero& hero, int64_t id, UseEmotionRequestResult& result) { … });
//
// The answer begins as zeros, which mean success. What is told meanwhile arrives before it. Who has no
// character in play is refused, and so is what has no handler.
namespace Server {

using Network::CircularBuffer;

class Player;
class Family;
struct Hero;

// The failure of answers whose code is a plain number.
constexpr int64_t Refused = 1000;

// Does this once the answer that is being made has been sent; at once where none is.
void AfterAnswer(std::function<void()> action);

// What a game can send.
class Question {
  public:
    Question(const Question&) = delete;

    const std::string Name;  // Login.CharacterSelect

    // Reads it and answers it; with this code instead of the handler's answer where there is one.
    virtual void Answer(Player& player, CircularBuffer& asked, std::optional<int64_t> code) = 0;
    // An answer that breaks off before its first field.
    void AnswerRubbish(Player& player) const;

  protected:
    Question(Family& family, std::string_view name, std::string_view there, std::string_view back);
    ~Question() = default;
    static Hero* HeroOf(const Player& player);
    void Send(Player& player, const std::function<CircularBuffer()>& answer) const;

    const uint32_t _familyId, _backId;
};

class Family {
  public:
    Family(std::string_view word, uint32_t id) : Word(word), Id(id) {}

    const std::string Word;
    const uint32_t Id;

    // Takes the function id off the message. Throws where nothing can be asked with that.
    Question& Find(CircularBuffer& message) const;
    // By their function ids.
    const std::unordered_map<uint32_t, Question*>& Questions() const { return _questions; }

  private:
    friend class Question;
    std::unordered_map<uint32_t, Question*> _questions;
};

template <class Arguments, class Results>
class ServerRequest;

template <class... Arguments, class... Results>
class ServerRequest<void(Arguments...), void(Results...)> final : public Question {
  public:
    ServerRequest(Family& family, std::string_view name) : Question(family, name, "_Request", "_Response") {}

    // For what comes before a character is in play.
    std::function<void(Player&, const Arguments&..., Results&...)> Handler;

    void Serve(auto handler) {
        Handler = [handler](Player& player, const Arguments&... arguments, Results&... results) {
            Hero* const hero = HeroOf(player);
            if (hero) {
                handler(*hero, arguments..., results...);
            } else {
                Refuse(std::nullopt, results...);
            }
        };
    }

    void Answer(Player& player, CircularBuffer& asked, std::optional<int64_t> code) override {
        const auto question = Network::Decode<int64_t, Arguments...>(asked);
        std::tuple<Results...> answer;
        const auto fill = [&](int64_t id, const Arguments&... arguments) {
            return std::apply(
                [&](Results&... results) {
                    if (code || !Handler) {
                        Refuse(code, results...);
                    } else {
                        Handler(player, arguments..., results...);
                    }
                    return Network::Encode(_backId, &id, results...);
                },
                answer);
        };
        Send(player, [&] { return std::apply(fill, question); });
    }

  private:
    // The code is the answer's enumeration, else its first number. Without one given it is the plainest
    // failure.
    static void Refuse([[maybe_unused]] std::optional<int64_t> code, Results&... results) {
        bool isSet = false;
        [[maybe_unused]] const auto set = [&]<class T>(T& result) {
            if constexpr (std::is_enum_v<T>) {
                result = code ? T(*code) : Platform::FromName<T>("Failure").value_or(T(1));
            } else if constexpr (std::is_same_v<T, int64_t> && !(std::is_enum_v<Results> || ...)) {
                if (!std::exchange(isSet, true)) result = code.value_or(Refused);
            }
        };
        (set(results), ...);
    }
};

// A game never asks this.
template <class Results>
struct ServerAnswerOnly {
    ServerAnswerOnly(Family&, std::string_view) {}
};

template <class Fields>
class ServerNotification;

// Sent with player.Tell(notification, fields…).
template <class... Fields>
class ServerNotification<void(Fields...)> {
  public:
    ServerNotification(Family& family, std::string_view name)
        : FamilyId(family.Id), _functionId(Network::FunctionId(name, "_Notification")) {}

    const uint32_t FamilyId;
    CircularBuffer Encode(const Fields&... fields) const {
        return Network::Encode(_functionId, nullptr, fields...);
    }

  private:
    const uint32_t _functionId;
};

template <class Fields, class Answer>
class ServerServerRequest;

// Sent with player.Tell(request, requestId, fields…).
template <class... Fields, class... Results>
class ServerServerRequest<void(Fields...), void(Results...)> final : public Question {
  public:
    ServerServerRequest(Family& family, std::string_view name)
        : Question(family, name, "_Response", "_Request"), FamilyId(family.Id) {}

    const uint32_t FamilyId;
    CircularBuffer Encode(int64_t requestId, const Fields&... fields) const {
        return Network::Encode(_backId, &requestId, fields...);
    }

    // Hears what the game answers.
    std::function<void(Player&, int64_t requestId, const Results&...)> Handler;

    void Answer(Player& player, CircularBuffer& answer, std::optional<int64_t>) override {
        const auto fields = Network::Decode<int64_t, Results...>(answer);
        if (Handler) std::apply([&](const auto&... field) { Handler(player, field...); }, fields);
    }
};

// The servers' reading of the tables.
struct ServerSide {
    using Family = Server::Family;
    template <class Arguments, class Results>
    using Request = ServerRequest<Arguments, Results>;
    template <class Results>
    using AnswerOnly = ServerAnswerOnly<Results>;
    template <class Fields>
    using Notification = ServerNotification<Fields>;
    template <class Fields, class Answer>
    using ServerRequest = ServerServerRequest<Fields, Answer>;
};

}
