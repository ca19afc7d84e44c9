#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/session/analytics/MobileServices.h"
#include "platform/scene/Singletons.h"

namespace App {

// Sets up push messages, analytics and crash reports, and tells them who is playing.
class MobileServicesManager : public Platform::SingletonComponent<MobileServicesManager> {
  public:
    static constexpr Platform::SingletonOptions Options{.Persistent = true};

    // Asks whether the service can run. One that can't is not asked again.
    void InitCheck(bool isSystemInit);
    bool IsSytemInitWait() const { return _dependencyStatus == DependencyStatus::UnavailableOther; }
    bool IsSystemEnable() const { return _systemInit; }
    // After a character has been selected.
    void SystemInit(int64_t userID);

    // The first answers false while the service is not usable. Nothing uses these yet.
    bool EntryTopicString(const std::string& topic);
    bool DeleteTopicString(const std::string& topic);
    bool DeleteTokenRequest();
    bool GetNowAccessToken();

    void OnDestroyed() override;

  private:
    void OnChecked(DependencyStatus status, bool isSystemInit);
    void InitializeMobileServices();
    void OnMessageReceived(const PushMessage& message);
    void OnTokenReceived(const std::optional<std::string>& token);
    void EntryTokenBuffer(const std::string& token);
    void SendTokenToGameServer(const std::string& token);

    bool _systemInit = false;
    DependencyStatus _dependencyStatus = DependencyStatus::UnavailableOther;
    std::string _tokenBuffer;
    std::optional<int64_t> _logSink;
};

}
