#pragma once

#include <memory>
#include <string>
#include <utility>

#include "network/http/Response.h"
#include "network/http/WebApi.h"

// An endpoint is a path, what is asked, what comes back, and the errors it knows:
//
//     struct GachaGet {
//         static constexpr const char* Uri = "/gacha/get";
//         struct Arguments {
//             int64_t CharacterId = 0, MasterGachaId = 0;
//             FIELDS(CharacterId, MasterGachaId);
//         };
//         struct ResponseData {
//             std::shared_ptr<Types::Gacha> Gacha;
//             FIELDS(Gacha);
//         };
//         ENUM(Error, COMMON_ERRORS);
//     };
//     ENDPOINT(GachaGet);
//
// GachaGetRequest({characterId, gachaId}).Send([](const GachaGetResponse& response) { … });
#define ENDPOINT(Name)                             \
    using Name##Request = EndpointRequest<Name>;   \
    using Name##Response = EndpointResponse<Name>; \
    using Name##ResponseData = Name::ResponseData

namespace Network {

template <class Endpoint>
class EndpointRequest {
  public:
    using Arguments = typename Endpoint::Arguments;
    using Response = EndpointResponse<Endpoint>;
    using Then = Platform::Delegate<void(const Response&)>;

    explicit EndpointRequest(Arguments arguments = {}, int32_t priority = 0)
        : Asked(std::move(arguments)), Priority(priority) {}

    // These can be changed until it is sent.
    Arguments Asked;
    int32_t Priority;  // larger ones are served earlier
    int32_t TryCount = WebAPIRequest::UsualTryCount;
    bool IsQuiet = false;  // nobody waits for it

    // Answers with the request's id; the response always comes later.
    uint64_t Send(Then then) const {
        auto call = std::make_shared<Call>(std::move(then));
        call->Uri = Endpoint::Uri;
        call->Body = Serialize();
        call->Priority = Priority;
        call->TryCount = TryCount;
        call->IsQuiet = IsQuiet;
        return WebApi::Get().QueueRequest(std::move(call));
    }

    std::string Serialize() const {
        Types::MessagePackWriter body;
        size_t fields = 0;
        Platform::EachField(Asked, [&](const char*, const auto&) { ++fields; });
        if (fields) {
            Types::Pack(body, Asked);
        } else {
            body.Nil();
        }
        return body.Take();
    }

  private:
    struct Call final : WebAPIRequest {
        explicit Call(Then t) : then(std::move(t)) {}
        void Read(std::string_view bytes) override {
            try {
                response = Response::Deserialize(bytes);
            } catch (...) {
                // Whatever it is, it is no answer: the call ends all the same.
                response = Response();
            }
        }
        void Deliver(uint64_t requestId, int64_t status) override {
            response.RequestId = requestId;
            response.HttpStatusCode = status;
            then(response);
        }
        Then then;
        Response response;
    };
};

}
