#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "network/records/MessagePack.h"
#include "network/records/Schedules.h"
#include "platform/core/Fields.h"
#include "server/Accounts.h"
#include "server/HttpServer.h"

// The endpoints of the HTTP API, read from the server's end. A handler takes what was asked and fills in what
// comes back, whose lists begin empty and whose records absent; it may return the endpoint's error:
//
//     api.Answer<GuildCoinGet>([](Character& character, const auto& asked, auto& answer) { answer.… = …; });
//
// The character is the one who asks, and one of the session's own. A handler that needs none leaves it out.
namespace Server {

class Api {
  public:
    // Below this path.
    Api(HttpServer& http, Accounts& accounts, std::string path)
        : _http(http), _accounts(accounts), _path(std::move(path)) {}
    const std::string& Path() const { return _path; }

    template <class Endpoint>
    void Answer(auto handler) {
        Handle<Endpoint>([this, handler](const HttpRequest& request, const auto& asked, auto& answer) {
            const Account* account = _accounts.OfSession(std::string(request.Header("X-Sivvo-Session-Id")));
            if (!account) return BadRequest;
            if constexpr (std::is_invocable_v<decltype(handler), decltype(asked), decltype(answer)>) {
                return ErrorOf(handler, asked, answer);
            } else {
                const std::shared_ptr<Character> character = account->Find(AskerOf(asked));
                return character ? ErrorOf(handler, *character, asked, answer) : NoCharacter;
            }
        });
    }

    // For what begins a session.
    template <class Endpoint>
    void AnswerAnybody(auto handler) {
        Handle<Endpoint>([handler](const HttpRequest&, const auto& asked, auto& answer) {
            return ErrorOf(handler, asked, answer);
        });
    }

    // Errors that every endpoint knows.
    static constexpr int64_t NoError = 0, BadRequest = 2, NoCharacter = 3;

    // An answer of this header and this body, which is MessagePack already.
    static std::string Envelope(const Types::ResponseHeader& header, std::string_view body = "\xC0");

  private:
    template <class Endpoint>
    void Handle(auto fill) {
        _http.Handle(_path + Endpoint::Uri, [fill](const HttpRequest& request) -> HttpAnswer {
            typename Endpoint::Arguments asked;
            Types::MessagePackReader from(request.Body);
            Types::Unpack(from, asked);
            typename Endpoint::ResponseData answer;
            Platform::EachField(answer, [](const char*, auto& field) { Begin(field); });
            if (const int64_t error = fill(request, asked, answer))
                return {.Body = Envelope({.ErrorCode = error})};
            Types::MessagePackWriter body;
            Types::Pack(body, answer);
            return {.Body = Envelope({}, body.Take())};
        });
    }

    static int64_t ErrorOf(const auto& handler, auto&... arguments) {
        if constexpr (std::is_void_v<decltype(handler(arguments...))>) {
            handler(arguments...);
            return NoError;
        } else {
            return int64_t(handler(arguments...));
        }
    }

    static int64_t AskerOf(const auto& asked) {
        if constexpr (requires { asked.RequesterCharacterId; }) {
            return asked.RequesterCharacterId;
        } else {
            return asked.CharacterId;
        }
    }

    static void Begin(auto&) {}
    template <class T>
    static void Begin(std::optional<std::vector<T>>& list) {
        list.emplace();
    }

    HttpServer& _http;
    Accounts& _accounts;
    const std::string _path;
};

// For the records of an answer that may be absent.
template <class T>
std::shared_ptr<T> Present(T record) {
    return std::make_shared<T>(std::move(record));
}

}
