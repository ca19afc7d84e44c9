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
#include "server/HttpServer.h"

// The endpoints of the HTTP API, read from the server's end. A handler takes what was asked and fills in what
// comes back; it may return the endpoint's error:
//
//     api.Answer<GuildCoinGet>([](const auto& asked, auto& answer) { answer.… = …; });
//
// Until then lists come back empty and records with zeros.
namespace Server {

class Api {
  public:
    // Below this path; all endpoints answer from now on.
    Api(HttpServer& http, std::string path);
    const std::string& Path() const { return _path; }

    template <class Endpoint>
    void Answer(auto handler) {
        _http.Handle(_path + Endpoint::Uri, [handler](const HttpRequest& request) -> HttpAnswer {
            typename Endpoint::Arguments asked;
            Types::MessagePackReader from(request.Body);
            Types::Unpack(from, asked);
            typename Endpoint::ResponseData answer;
            Platform::EachField(answer, [](const char*, auto& field) { Begin(field); });
            int64_t error = 0;
            if constexpr (std::is_void_v<decltype(handler(asked, answer))>) {
                handler(asked, answer);
            } else {
                error = int64_t(handler(asked, answer));
            }
            Types::MessagePackWriter body;
            Types::Pack(body, answer);
            return {.Body = Envelope({.ErrorCode = error}, error ? "\xC0" : body.Take())};
        });
    }

    // An answer of this header and this body, which is MessagePack already.
    static std::string Envelope(const Types::ResponseHeader& header, std::string_view body = "\xC0");

  private:
    static void Begin(auto&) {}
    template <class T>
    static void Begin(std::shared_ptr<T>& record) {
        record = std::make_shared<T>();
    }
    template <class T>
    static void Begin(std::optional<std::vector<T>>& list) {
        list.emplace();
    }

    HttpServer& _http;
    const std::string _path;
};

}
