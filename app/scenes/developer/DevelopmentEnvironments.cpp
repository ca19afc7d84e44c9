/*
 * Fetches the list of server sets through a bound source and keeps the last one that arrived,
 * letting one fetch run at a time.
 */
#include "app/scenes/developer/DevelopmentEnvironments.h"

#include "platform/system/Web.h"

namespace App {

using namespace Platform;

void DevelopmentEnvironments::FetchEnvironments(const std::string& scheme, Delegate<void()> onFulfilled,
                                                Rejected onRejected) {
    if (std::exchange(_fetching, true)) return;
    const auto fulfil = WhileAlive(*this, [=, this](const Manifests& manifests) {
        // Stored before the callback, which may read the new list. The flag is cleared only after
        // it, so a fetch begun inside the callback does nothing.
        _manifests = manifests;
        onFulfilled();
        _fetching = false;
    });
    Rejected reject = WhileAlive(*this, [=, this](std::exception_ptr reason) {
        onRejected(reason);
        _fetching = false;
    });
    // With no source bound, the refusal goes through the same reject, which also clears the flag.
    if (!Source(scheme, fulfil, reject))
        reject(std::make_exception_ptr(InvalidOperation("公開時は使用できません")));
}

Routine<Result<std::string>> DevelopmentEnvironments::WebRequest(
    std::string url, std::vector<std::pair<std::string, std::string>> requestHeader, std::string parameters) {
    const WebCall call =
        Web::Send({.IsPost = true, .Url = url, .Headers = requestHeader, .Body = parameters});
    co_await call;
    if (!call.Error().empty()) co_return Failure{call.Error()};
    co_return std::string(call.Text());
}

}
