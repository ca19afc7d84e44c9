/*
 * Checks whether the mobile services can run and, if so, connects them with the game: message and
 * token handlers, build details for crash reports, and a copy of the log. A successful check sets
 * _systemInit, which opens the topic and token calls and also tells AdSdk that it may send. A push
 * token that arrives is only stored in _tokenBuffer; SystemInit passes it to the game server when
 * a character has been selected.
 */
#include "app/session/analytics/MobileServicesManager.h"

#include "network/BuildInformation.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"

namespace App {

using namespace Network;
using namespace Platform;

COMPONENT(MobileServicesManager);

namespace {

// True only when the call was neither canceled nor ended with errors. GetNowAccessToken relies on
// this before it uses the outcome's value.
bool LogTaskCompletion(const ServiceOutcome& outcome, const std::string& operation) {
    if (outcome.IsCanceled) {
        Log::Info(operation + " : canceled.");
        return false;
    }
    Log::Info(operation + (outcome.Errors.empty() ? " : completed" : " : encounted an error."));
    for (const std::string& error : outcome.Errors) Log::Info(error);
    return outcome.Errors.empty();
}

// For calls whose outcome matters to the log alone.
void LogWhenDone(const MobileServices::Call& call, std::string operation) {
    call.WhenDone([operation](const ServiceOutcome& outcome) { LogTaskCompletion(outcome, operation); });
}

}

void MobileServicesManager::InitCheck(bool isSystemInit) {
    // The answer comes in a later frame, when this object may be gone; WhileAlive ties the handler
    // to its life.
    MobileServices::Get().CheckDependencies().WhenDone(WhileAlive(
        *this, [this, isSystemInit](DependencyStatus status) { OnChecked(status, isSystemInit); }));
}

void MobileServicesManager::OnChecked(DependencyStatus status, bool isSystemInit) {
    _dependencyStatus = status;
    // On failure _systemInit is left as it was. If no check has succeeded before, the topic and
    // token calls go on returning false and AdSdk keeps its events waiting.
    if (status != DependencyStatus::Available)
        return Log::Error("The dependencies of the mobile services could not be resolved: " + NameOf(status));
    MobileServices& services = MobileServices::Get();
    // Without this flag the handlers and build details are left out, but the log is still copied
    // and the services count as enabled.
    if (isSystemInit) {
        InitializeMobileServices();
        const BuildInformation build = BuildInformation::Load();
        services.CrashKeys["CommitHash"] = build.CommitHash;
        services.CrashKeys["BuildDate"] = build.BuildDate;
    }
    // Reads the old flag and sets it in one step. A second successful check ends here, as another
    // sink would write each log line twice into the crash log.
    if (std::exchange(_systemInit, true)) return;
    _logSink = Log::AddSink([&services](Log::Level level, std::string_view text, std::string_view stack) {
        // Only errors and exceptions carry their stack, on the lines after the text.
        const bool isError = level == Log::Level::Error || level == Log::Level::Exception;
        services.AddCrashLog(isError ? std::string(text) + "\n" + std::string(stack) : std::string(text));
    });
}

void MobileServicesManager::OnDestroyed() {
    // There is no sink unless a check has succeeded. It is removed before the last message, which
    // therefore no longer passes through it.
    if (_logSink) Log::RemoveSink(*_logSink);
    Log::Info("MobileServicesManager is destroyed.");
}

void MobileServicesManager::InitializeMobileServices() {
    MobileServices& services = MobileServices::Get();
    services.TokenRegistrationOnInit = true;
    services.MessageReceived += Bind<&MobileServicesManager::OnMessageReceived>(this);
    services.TokenReceived += Bind<&MobileServicesManager::OnTokenReceived>(this);
    LogWhenDone(services.RequestPermission(), "Init RequestPermissionAsync");
}

void MobileServicesManager::SystemInit(int64_t userID) {
    MobileServices& services = MobileServices::Get();
    // Both IDs are set for 0 as well; only the token needs a real character.
    services.CrashUserId = services.AnalyticsUserId = std::to_string(userID);
    if (userID != 0) {
        SendTokenToGameServer(_tokenBuffer);
    } else {
        Log::Info("No push token is sent without a character.");
    }
    // Local time down to the minute: a login at 09:07 ends in 0907.
    const std::string now = FormatDate("yyyyMMddHHmm", Clock::LocalTime(Clock::UtcMilliseconds()));
    services.UserProperties["logintime"] = now;
    Log::Info("SetUserProperty: " + now);
}

void MobileServicesManager::SendTokenToGameServer(const std::string& token) {
    GameServer::Instance().NotificationProtocol().SendNotificationTokenUpdateRequest(
        token, Types::PushPlatform::Android, [](int64_t resultCode) {
            // A refusal is only logged; the token goes out again at the next SystemInit with a
            // character.
            if (resultCode != 0) Log::Info(Format("The push token was refused: {0}", resultCode));
        });
}

// True means that the request has started. How it ended appears only in the log, and the same
// holds for the two functions that follow.
bool MobileServicesManager::EntryTopicString(const std::string& topic) {
    if (!_systemInit) return false;
    LogWhenDone(MobileServices::Get().Subscribe(topic), "EntryTopic Result: ");
    Log::Info("EntryTopic Start To: " + topic);
    return true;
}

bool MobileServicesManager::DeleteTopicString(const std::string& topic) {
    if (!_systemInit) return false;
    LogWhenDone(MobileServices::Get().Unsubscribe(topic), "DeleteTopic Result:");
    Log::Info("DeleteTopic Start From " + topic);
    return true;
}

bool MobileServicesManager::DeleteTokenRequest() {
    if (!_systemInit) return false;
    LogWhenDone(MobileServices::Get().DeleteToken(), "Delete Token Result : ");
    Log::Info("DeleteTokenRequest Start");
    return true;
}

bool MobileServicesManager::GetNowAccessToken() {
    if (!_systemInit) return false;
    MobileServices::Get().GetToken().WhenDone(WhileAlive(*this, [this](const ServiceOutcome& outcome) {
        // A canceled or failed request leaves the buffered token as it was.
        if (LogTaskCompletion(outcome, "GetNowToken Result: ")) EntryTokenBuffer(outcome.Value);
    }));
    Log::Info("GetNowToken Start");
    return true;
}

void MobileServicesManager::OnTokenReceived(const std::optional<std::string>& token) {
    if (!token) return Log::Info("Received Token is Null: ");
    Log::Info("Received a registration token");
    EntryTokenBuffer(*token);
}

// It reaches the game server with the next character.
void MobileServicesManager::EntryTokenBuffer(const std::string& token) {
    // An empty token does not overwrite one received earlier.
    if (token.empty()) return Log::Info("strTokenBuffer is null ");
    if (token == _tokenBuffer) return Log::Info(" Already Setting TokenBuffer ");
    _tokenBuffer = token;
}

// Messages are only written to the log. Title and body exist only where the message has a
// notification part; the data pairs are listed in their order.
void MobileServicesManager::OnMessageReceived(const PushMessage& message) {
    Log::Info("Received a new message");
    if (message.Notification) {
        Log::Info("title: " + message.Notification->Title);
        Log::Info("body: " + message.Notification->Body);
    }
    if (!message.From.empty()) Log::Info("from: " + message.From);
    if (!message.Link.empty()) Log::Info("link: " + message.Link);
    if (!message.Data.empty()) Log::Info("data:");
    for (const auto& [key, value] : message.Data) Log::Info("  " + key + ": " + value);
}

}
