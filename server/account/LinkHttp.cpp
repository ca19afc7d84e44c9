/*
 * Turns HTTP requests into Asked records and handler results into JSON answers. ForAnybody parses
 * the body and the query; ForAccount builds on it and looks up the account by the link session
 * token, so its handlers run only with a known account.
 */
#include "server/account/LinkHttp.h"

#include "platform/system/Url.h"

namespace Server::Link {

using namespace Platform;

HttpAnswer Json(std::string text, int status) {
    return {.Status = status, .Body = std::move(text), .Headers = {{"Content-Type", "application/json"}}};
}

HttpAnswer Texts(std::initializer_list<std::pair<const char*, std::string>> members) {
    std::string text;
    // Two members give {"a":"x","b":"y"}. Only the values are escaped, so names must be plain.
    for (const auto& [name, value] : members)
        text += (text.empty() ? "\"" : ",\"") + (name + ("\":" + ToJson(value)));
    return Json("{" + text + "}");
}

HttpAnswer Refusal(const char* error, const std::string& description) {
    return Json(Texts({{"error", error}, {"error_description", description}}).Body, 400);
}

void ForAnybody(Servers& servers, const std::string& path, std::function<HttpAnswer(const Asked&)> handler) {
    // The handler is copied, as the route outlives this call.
    servers.Http.Handle(path, [handler](const HttpRequest& request) {
        Asked asked{.IsPost = request.Method == "POST"};
        if (asked.IsPost && !FromJson(request.Body, asked))
            return Refusal("invalid_request", "This is no JSON");
        const UrlQuery query(request.Query);
        // Read after the body, so a token in the query wins over one in the JSON. A request that
        // isn't a POST can carry nothing else.
        if (const std::string* token = query.Find("link_session_token")) asked.link_session_token = *token;
        return handler(asked);
    });
}

void ForAccount(Servers& servers, const std::string& path,
                std::function<HttpAnswer(Account&, const Asked&)> handler) {
    ForAnybody(servers, path, [&accounts = servers.Accounts, handler](const Asked& asked) {
        Account* const account = accounts.OfLink(asked.link_session_token);
        return account ? handler(*account, asked) : Refusal("invalid_token", "This session is not known");
    });
}

}
