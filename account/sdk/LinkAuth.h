#pragma once

#include <memory>
#include <string>

#include "account/sdk/LinkAPI.h"
#include "account/sdk/LinkBridges.h"

namespace QuelorLink {

// An operation's result and the one text that it brings: a token, an address, a passcode. Empty after a
// failure.
template <class ResultType>
struct LinkAnswer {
    ResultType Result;
    std::string Value;
};

struct PasswordBackupAnswer {
    LinkPasswordBackupResult Result;
    std::string UserPassword, GeneratedPassword;
};

// The account: how this installation gets its identity, logs in, is backed up and restored.
class LinkAuth : public std::enable_shared_from_this<LinkAuth> {
  public:
    template <class ResultType>
    using Answered = Platform::Later<LinkAnswer<ResultType>>;

    explicit LinkAuth(const LinkContext& context);
    // Throws until the link is initialised.
    static LinkAuth& Get() { return LinkWrapper::Get().Auth(); }

    // Outlives the game. Empty is none; one that can't be read just now throws.
    std::string GetLinkDeviceToken() const { return _bridge->GetLinkDeviceToken(); }
    bool HasLinkDeviceToken() const;
    // Not where the account is known to have moved to another device.
    bool HasAccountToLose() const { return HasLinkDeviceToken() && !_hasMoved; }
    void SetLinkDeviceToken(const std::string& token);
    void ClearLinkDeviceToken() { _bridge->SetLinkDeviceToken(""); }

    // Brings the session token. A device without a token first gets one, and with it a new account.
    Answered<LinkLoginResult> LoginToLinkServer();
    const std::string& GetLinkSessionToken() const { return _linkSessionToken; }
    // The session token, for what can't go on without one.
    const std::string& NeedLinkSessionToken() const;
    const std::string& Uid() const { return _uid; }
    void ClearLinkSessionToken();

    // These need a session. They bring the token, the address (empty without a backup), and the passcode
    // twice.
    Answered<LinkResult> CreateLinkExportToken();
    Answered<LinkResult> ShowEmailBackup();
    Answered<LinkEmailBackupResult> CreateEmailBackup(const std::string& email);
    Answered<LinkResult> RegenerateEmailBackup();
    Platform::Later<LinkResult> DeleteEmailBackup();
    // Nothing uses it yet.
    Platform::Later<PasswordBackupAnswer> RegisterPasswordBackup(const std::string& userPassword);

    // These need none, and end the one there is. They bring the device token, which opens that account from
    // now on.
    Answered<LinkRestoreAccountResult> RestoreLinkAccountWithToken(const std::string& linkRestoreToken);
    // Nothing uses it yet.
    Answered<LinkRestoreAccountResult> RestoreLinkAccountFromEnvironment();
    Answered<LinkRestoreAccountResult> RestoreLinkAccountWithEmailBackup(const std::string& email,
                                                                         const std::string& passcode);
    // Nothing uses it yet.
    Answered<LinkRestoreAccountResult> RestoreWithPasswordBackup(const std::string& userPassword,
                                                                 const std::string& generatedPassword);

  private:
    struct Texts;
    using Response = LinkResponse<Texts>;
    using RestoreCodes = LinkRestoreAccountResult (*)(const LinkAPIResult&);

    Platform::Later<Response> Post(const char* path, LinkAPI::Fields fields);
    LinkAPI::Field Session() const { return {"link_session_token", NeedLinkSessionToken()}; }
    Answered<LinkLoginResult> CreateOneTouchLoginSession(const std::string& deviceToken);
    LinkAnswer<LinkLoginResult> BeginSession(const Response& response, const LinkLoginResult& result);
    Answered<LinkRestoreAccountResult> Restore(const char* path, LinkAPI::Fields fields, RestoreCodes codes);
    LinkAPIResult KeepDeviceToken(const Response& response);

    const std::shared_ptr<LinkAPI> _api;
    const std::shared_ptr<LinkAuthBridge> _bridge;
    const std::shared_ptr<LinkEnvironmentBridge> _envBridge;
    std::string _uid, _linkSessionToken;
    bool _hasMoved = false;
};

}
