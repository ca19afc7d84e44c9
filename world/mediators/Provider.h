#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "network/http/Response.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/mediators/Mediator.h"

namespace World {

// Joins a mediator to the servers. It is one .cpp file: its constructor takes the mediator, assigns the
// requests and keeps what it subscribes to, which ends with the world.
class Provider : public Alive {
  public:
    Provider() = default;
    Provider(const Provider&) = delete;
    virtual ~Provider() = default;

  protected:
    void Keep(Subscription subscription) { _kept.push_back(std::move(subscription)); }

  private:
    std::vector<Subscription> _kept;
};

// PROVIDER(PartyProvider, PartyMediator); below the class, in its namespace.
#define PROVIDER(P, M) \
    [[maybe_unused]] static const bool s_provider##P = ::World::ProviderType::Of<P, M>(#M).Register()

struct ProviderType {
    template <class P, class M>
    static ProviderType Of(std::string_view mediatorName) {
        return {mediatorName, &MediatorTypeOf<M>,
                [](Mediator& mediator) -> Provider* { return new P(static_cast<M&>(mediator)); }};
    }
    bool Register() const;
    static const std::vector<ProviderType>& All();

    std::string_view mediatorName;
    const MediatorType* mediator;
    Provider* (*make)(Mediator&);
};

// Whether a result of the game or chat server is 0. Otherwise the line is logged, if there is one, with the
// result in place of {0}, and `failed` is told.
template <class Code, class... Told>
    requires(std::is_enum_v<Code> || std::is_integral_v<Code>)
bool Succeeded(Code code, const Delegate<void(Told...)>& failed, std::string_view logLine = {}) {
    if (int64_t(code) == 0) return true;
    if (!logLine.empty()) Log::Error(Format(logLine, code));
    failed(Told(code)...);
    return false;
}

// Whether the response has the body that its endpoint promises.
template <std::derived_from<Network::IResponse> Response>
bool HasData(const Response& response) {
    return response.Data || std::is_empty_v<typename Response::ResponseData>;
}

// Whether an HTTP response is a success, and has its data. Otherwise the line is logged, if there is one,
// with the error's name in place of {0}, and `failed` is told the code, -1 for none.
template <std::derived_from<Network::IResponse> Response, class... Told>
    requires(sizeof...(Told) < 2)
bool Succeeded(const Response& response, const Delegate<void(Told...)>& failed,
               std::string_view logLine = {}) {
    if (response.Succeeded() && HasData(response)) return true;
    auto code = response.ErrorCode();
    if (code && int64_t(*code) == 0) code.reset();
    if (!logLine.empty()) Log::Error(Format(logLine, code ? NameOf(*code) : "Unknown Error"));
    failed(Told(code ? int64_t(*code) : -1)...);
    return false;
}

// A success without its data counts as unreadable.
Network::ResponseResult ResultOf(const auto& response) {
    return response.Succeeded() && !HasData(response) ? Network::ResponseResult::ParseError
                                                      : response.GetResult();
}

// Logs an answer that nobody can go on from (maintenance, unreadable) and leaves for the error scene.
void LeaveOnHttpError(Network::ResponseResult result);

// Succeeded by the call's overall result: `failed` hears only of what the server itself refused.
template <std::derived_from<Network::IResponse> Response, class Error>
bool Succeeded(const Response& response, const Delegate<void(Network::ResponseResult, Error)>& failed) {
    const Network::ResponseResult result = ResultOf(response);
    if (result == Network::ResponseResult::Failed) {
        const auto code = response.ErrorCode();
        failed(result, Error(code ? int64_t(*code) : -1));
    } else if (result != Network::ResponseResult::Succeed) {
        LeaveOnHttpError(result);
    }
    return result == Network::ResponseResult::Succeed;
}

}
