/*
 * Keeps the account's session and device token, and runs the logins, backups and restores against
 * the account server. A login takes a login token from the environment, the stored device token,
 * or a newly registered device, in that order, and ends in BeginSession, which keeps the session
 * token and uid. Both restores by backup and the one by token end in Restore, which stores the new
 * device token and drops the session, so a login has to follow. Server results become those of the
 * operation through LinkAPIResult::To. Callbacks that change this object hold a shared pointer to
 * it, so it must be owned by one.
 */
#include "account/sdk/LinkAuth.h"

#include "platform/core/Log.h"

namespace QuelorLink {

using namespace Platform;
using enum LinkAPIErrorCode;

// Whatever an endpoint of the account may answer; each sends one or two of them.
struct LinkAuth::Texts {
    // A text that the endpoint does not send stays empty, and the token checks below rely on that.
    std::string link_device_token, link_session_token, uid, link_export_token;
    std::string email, code, user_password, generated_password;
    FIELDS(link_device_token, link_session_token, uid, link_export_token, email, code, user_password,
           generated_password);
};

namespace {

LinkAPIResult WithoutToken() { return LinkAPIResult(INTERNAL_SERVER_ERROR, "The answer holds no token"); }

// Gives a failure of the device's token store the same form as a server error. No operation lists
// UNKNOWN among its codes, so it comes out as Failure with this result as the cause.
LinkAPIResult DeviceFailed(const LinkInternalException& error) {
    Log::Error(error.what());
    return LinkAPIResult(UNKNOWN, error.what());
}

// Errors not listed here become Failure, except UNAUTHORIZED_CLIENT, which To handles first.
LinkRestoreAccountResult OfTokenRestore(const LinkAPIResult& result) {
    using enum LinkRestoreAccountResultCode;
    return result.To<LinkRestoreAccountResult>({{AUTH_ACTION_TOKEN_EXPIRED, Expired},
                                                {AUTH_ACTION_TOKEN_ALREADY_USED, AlreadyUsed},
                                                {AUTH_ACTION_TOKEN_REVOKED, Revoked}});
}

// The server names an expired backup differently from an expired restore token; both reach the
// caller as Expired.
LinkRestoreAccountResult OfBackupRestore(const LinkAPIResult& result) {
    using enum LinkRestoreAccountResultCode;
    return result.To<LinkRestoreAccountResult>(
        {{AUTH_AUTHENTICATION_FAILED, Invalid}, {AUTH_AUTHENTICATION_EXPIRED, Expired}});
}

}

LinkAuth::LinkAuth(const LinkContext& context)
    : _api(context.API), _bridge(context.AuthBridge), _envBridge(context.EnvBridge) {}

Later<LinkAuth::Response> LinkAuth::Post(const char* path, LinkAPI::Fields fields) {
    return _api->Call<Texts>(LinkAPI::Post, path, std::move(fields));
}

bool LinkAuth::HasLinkDeviceToken() const {
    try {
        return !GetLinkDeviceToken().empty();
    } catch (const LinkInternalException&) {
        // A store that can't be read may still hold a token. Answering false would make the device
        // look new, while LoginToLinkServer registers no new device in this case either.
        return true;
    }
}

// Throws on an empty token, which would otherwise count as having none. Failures of the store are
// not caught here, unlike in KeepDeviceToken.
void LinkAuth::SetLinkDeviceToken(const std::string& token) {
    if (token.empty()) throw ArgumentError("token must not be null.", "token");
    _bridge->SetLinkDeviceToken(token);
}

// For requests that make no sense without a session: throws instead of returning an empty token.
// The reference is to the member and changes with the next login or restore.
const std::string& LinkAuth::NeedLinkSessionToken() const {
    if (_linkSessionToken.empty()) throw LinkSessionTokenNotFoundException();
    return _linkSessionToken;
}

// The device token stays in its store, so the next login can open a new session for the same
// account.
void LinkAuth::ClearLinkSessionToken() {
    _linkSessionToken.clear();
    _uid.clear();
}

// Returns the server's failure, a missing token or a failed store as one result, so callers have a
// single thing to test before they go on.
LinkAPIResult LinkAuth::KeepDeviceToken(const Response& response) {
    if (!response.Result.IsSuccess()) return response.Result;
    // Nothing must take the place of a good one.
    if (response.Body.link_device_token.empty()) return WithoutToken();
    try {
        _bridge->SetLinkDeviceToken(response.Body.link_device_token);
        // Cleared only once the new token is stored; if storing throws, the mark keeps its former
        // value.
        _hasMoved = false;
        return response.Result;
    } catch (const LinkInternalException& error) {
        return DeviceFailed(error);
    }
}

LinkAuth::Answered<LinkLoginResult> LinkAuth::LoginToLinkServer() {
    const auto self = shared_from_this();
    // This way neither reads nor writes the device token.
    if (const std::string loginToken = _envBridge->LinkLoginToken(); !loginToken.empty()) {
        return Converted(Post("/auth/login_tokens/consume", {{"link_login_token", loginToken}}),
                         [self](const Response& response) {
                             return self->BeginSession(
                                 response, response.Result.To<LinkLoginResult>(
                                               {{AUTH_BANNED, LinkLoginResultCode::LoginBanned}}));
                         });
    }

    const Answered<LinkLoginResult> login;
    // The try is there for reading the stored token. An empty one is no error and leads on to
    // registering a device below.
    try {
        if (const std::string token = GetLinkDeviceToken(); !token.empty())
            return CreateOneTouchLoginSession(token);
    } catch (const LinkInternalException& error) {
        // A new one would take the place of what may be there.
        login.Finish({DeviceFailed(error).To<LinkLoginResult>(), ""});
        return login;
    }
    Post("/auth/devices", {}).WhenDone([self, login](const Response& response) {
        // The token is stored before a session is asked for. If that fails, the login ends here,
        // instead of opening a session for a device that the next login could not find again.
        const LinkAPIResult kept = self->KeepDeviceToken(response);
        if (!kept.IsSuccess()) return login.Finish({kept.To<LinkLoginResult>(), ""});
        // Uses the token from the answer, without reading the store again, and hands the session's
        // outcome on to the Later returned earlier.
        self->CreateOneTouchLoginSession(response.Body.link_device_token)
            .WhenDone([login](const LinkAnswer<LinkLoginResult>& answer) { login.Finish(answer); });
    });
    return login;
}

// Of the ways to log in, this is the one that can report DeviceRevoked, because only here does the
// server judge a device token.
LinkAuth::Answered<LinkLoginResult> LinkAuth::CreateOneTouchLoginSession(const std::string& deviceToken) {
    return Converted(Post("/auth/sessions", {{"link_device_token", deviceToken}}),
                     [self = shared_from_this()](const Response& response) {
                         using enum LinkLoginResultCode;
                         return self->BeginSession(response, response.Result.To<LinkLoginResult>(
                                                                 {{AUTH_BANNED, LoginBanned},
                                                                  {AUTH_DEVICE_REVOKED, DeviceRevoked}}));
                     });
}

// The result is passed in ready made, because the two callers list different codes. A failure
// leaves the former session token and uid untouched.
LinkAnswer<LinkLoginResult> LinkAuth::BeginSession(const Response& response, const LinkLoginResult& result) {
    // Set anew by each login answer: a network failure, for instance, clears the mark again.
    _hasMoved = result.Code() == LinkLoginResultCode::DeviceRevoked;
    if (!result.IsSuccess()) return {result, ""};
    // A success without a token is turned into a Failure, so a successful login always comes with
    // a session token.
    if (response.Body.link_session_token.empty()) return {WithoutToken().To<LinkLoginResult>(), ""};
    _linkSessionToken = response.Body.link_session_token;
    _uid = response.Body.uid;
    return {result, _linkSessionToken};
}

LinkAuth::Answered<LinkResult> LinkAuth::CreateLinkExportToken() {
    return Converted(Post("/auth/export_tokens", {Session()}), [](const Response& response) {
        const std::string& token = response.Body.link_export_token;
        // An empty token in a successful answer is reported as a failure, so the caller need not
        // test the text.
        const LinkAPIResult result =
            response.Result.IsSuccess() && token.empty() ? WithoutToken() : response.Result;
        return LinkAnswer<LinkResult>{result.To<LinkResult>(), token};
    });
}

LinkAuth::Answered<LinkResult> LinkAuth::ShowEmailBackup() {
    return Converted(_api->Call<Texts>(LinkAPI::Get, "/auth/registration", {Session()}),
                     [](const Response& response) {
                         return LinkAnswer<LinkResult>{response.Result.To<LinkResult>(), response.Body.email};
                     });
}

// On success the text of the answer is the code that RestoreLinkAccountWithEmailBackup later wants
// as its passcode. After a failure it is empty.
LinkAuth::Answered<LinkEmailBackupResult> LinkAuth::CreateEmailBackup(const std::string& email) {
    return Converted(Post("/auth/registration", {Session(), {"email", email}}), [](const Response& response) {
        using enum LinkEmailBackupResultCode;
        return LinkAnswer<LinkEmailBackupResult>{
            response.Result.To<LinkEmailBackupResult>({{AUTH_EMAIL_ALREADY_USED, EmailAlreadyUsed},
                                                       {AUTH_INVALID_EMAIL_FORMAT, InvalidEmailFormat},
                                                       {AUTH_ALREADY_CODE_GENERATED, AlreadyCodeGenerated}}),
            response.Body.code};
    });
}

LinkAuth::Answered<LinkResult> LinkAuth::RegenerateEmailBackup() {
    return Converted(Post("/auth/registration/regenerate", {Session()}), [](const Response& response) {
        return LinkAnswer<LinkResult>{response.Result.To<LinkResult>(), response.Body.code};
    });
}

Later<LinkResult> LinkAuth::DeleteEmailBackup() {
    // Deleting has a path of its own and goes as a POST, since LinkAPI knows just Get and Post.
    return Converted(Post("/auth/registration/delete", {Session()}),
                     [](const Response& response) { return response.Result.To<LinkResult>(); });
}

// Both passwords come back from the server, and RestoreWithPasswordBackup needs the two together.
Later<PasswordBackupAnswer> LinkAuth::RegisterPasswordBackup(const std::string& userPassword) {
    return Converted(Post("/auth/restore_passwords/register", {Session(), {"user_password", userPassword}}),
                     [](const Response& response) {
                         return PasswordBackupAnswer{
                             response.Result.To<LinkPasswordBackupResult>(
                                 {{AUTH_INVALID_USER_PASSWORD_FORMAT,
                                   LinkPasswordBackupResultCode::InvalidUserPasswordFormat}}),
                             response.Body.user_password, response.Body.generated_password};
                     });
}

LinkAuth::Answered<LinkRestoreAccountResult> LinkAuth::RestoreLinkAccountWithToken(
    const std::string& linkRestoreToken) {
    // Thrown at once, before any request and not through the Later, so the caller has to be ready
    // for both.
    if (linkRestoreToken.empty()) throw LinkException("LinkRestoreToken is required.");
    return Restore("/auth/restore_tokens/consume", {{"link_restore_token", linkRestoreToken}},
                   &OfTokenRestore);
}

LinkAuth::Answered<LinkRestoreAccountResult> LinkAuth::RestoreLinkAccountFromEnvironment() {
    // With no restore token in the environment this throws as above.
    return RestoreLinkAccountWithToken(_envBridge->LinkRestoreToken());
}

LinkAuth::Answered<LinkRestoreAccountResult> LinkAuth::RestoreLinkAccountWithEmailBackup(
    const std::string& email, const std::string& passcode) {
    return Restore("/auth/registration/restore",
                   {{"link_session_token", _linkSessionToken}, {"email", email}, {"code", passcode}},
                   &OfBackupRestore);
}

LinkAuth::Answered<LinkRestoreAccountResult> LinkAuth::RestoreWithPasswordBackup(
    const std::string& userPassword, const std::string& generatedPassword) {
    return Restore("/auth/restore_passwords/restore",
                   {{"link_session_token", _linkSessionToken},
                    {"user_password", userPassword},
                    {"generated_password", generatedPassword}},
                   &OfBackupRestore);
}

// The common end of the restores; codes is the function that translates the server's errors for
// the kind of restore in question.
LinkAuth::Answered<LinkRestoreAccountResult> LinkAuth::Restore(const char* path, LinkAPI::Fields fields,
                                                               RestoreCodes codes) {
    return Converted(
        Post(path, std::move(fields)), [self = shared_from_this(), codes](const Response& response) {
            const LinkAPIResult kept = self->KeepDeviceToken(response);
            // Translates kept and not the server's result, so a token that could not be stored is
            // a failed restore. The current session is then left alone.
            if (!kept.IsSuccess()) return LinkAnswer<LinkRestoreAccountResult>{codes(kept), ""};
            // This session belongs to the account held before. With it gone, LinkAuthUtil::Login
            // asks the server again and uses the device token just stored.
            self->_linkSessionToken.clear();
            return LinkAnswer<LinkRestoreAccountResult>{codes(kept), response.Body.link_device_token};
        });
}

}
