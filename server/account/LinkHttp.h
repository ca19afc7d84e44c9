#pragma once

#include <functional>
#include <initializer_list>
#include <string>

#include "platform/core/Fields.h"
#include "platform/system/Json.h"
#include "server/Servers.h"

// How the account server is asked and answers: JSON, and a refusal with its name.
namespace Server::Link {

// Whatever a request may carry; each has a few of these.
struct Asked {
    std::string link_device_token, link_session_token, link_restore_token;
    std::string email, code, user_password, generated_password;
    std::string product_id, game_info, world_name, link_order_id, receipt;
    int32_t year = 0, month = 0;
    FIELDS(link_device_token, link_session_token, link_restore_token, email, code, user_password,
           generated_password, product_id, game_info, world_name, link_order_id, receipt, year, month);

    bool IsPost = false;
};

HttpAnswer Json(std::string text, int status = 200);
HttpAnswer Answer(const auto& record) { return Json(Platform::ToJson(record)); }
// An object of these texts.
HttpAnswer Texts(std::initializer_list<std::pair<const char*, std::string>> members);
HttpAnswer Refusal(const char* error, const std::string& description);
// Never a refusal: the client would take that for the last word.
inline HttpAnswer TryLater() { return {.Status = 500}; }

void ForAnybody(Servers& servers, const std::string& path, std::function<HttpAnswer(const Asked&)> handler);
// For the account of the request's session.
void ForAccount(Servers& servers, const std::string& path,
                std::function<HttpAnswer(Account&, const Asked&)> handler);

}
