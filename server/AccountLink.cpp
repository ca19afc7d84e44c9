/*
 * Answers the two requests by which a device gets in: one makes a new account and hands out its
 * device token, the other trades that token for a link token and the account's number. Both work
 * through Accounts, which saves a token's digest before it gives the token out, so an empty token
 * becomes status 500.
 */
#include "platform/core/Fields.h"
#include "platform/system/Json.h"
#include "server/Servers.h"

// The account server, which knows devices.
namespace Server {

using namespace Platform;

namespace {

struct Device {
    std::string link_device_token;
    FIELDS(link_device_token);
};

struct Session {
    std::string link_session_token;
    std::string uid;
    FIELDS(link_session_token, uid);
};

struct Refusal {
    std::string error;
    std::string error_description;
    FIELDS(error, error_description);
};

HttpAnswer Answer(const auto& record, int status = 200) {
    return {.Status = status, .Body = ToJson(record), .Headers = {{"Content-Type", "application/json"}}};
}

}

void AnswerAccountLink(Servers& servers) {
    servers.Http.Handle("/auth/devices", [&accounts = servers.Accounts](const HttpRequest&) {
        const std::string token = accounts.NewDevice();
        return token.empty() ? HttpAnswer{.Status = 500} : Answer(Device{token});
    });

    servers.Http.Handle("/auth/sessions", [&accounts = servers.Accounts](const HttpRequest& request) {
        Device device;
        if (!FromJson(request.Body, device))
            return Answer(Refusal{"invalid_token", "This is no device"}, 400);
        Account* account = accounts.OfDevice(device.link_device_token);
        if (accounts.IsDamaged(device.link_device_token)) return HttpAnswer{.Status = 500};
        if (!account) return Answer(Refusal{"auth/device_revoked", "This device is not known"}, 401);
        // The new digest replaces the one before, so only the latest link token opens the account.
        // Where saving fails, Change puts the old digest back.
        const std::string token = accounts.NewLink(*account);
        return token.empty() ? HttpAnswer{.Status = 500}
                             : Answer(Session{token, std::to_string(account->Id)});
    });
}

}
