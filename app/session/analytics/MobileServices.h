#pragma once

#include <deque>
#include <exception>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/Singleton.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Later.h"

namespace App {

// Keys and values, in their order.
using AnalyticsParameters = std::vector<std::pair<std::string, std::string>>;

ENUM(DependencyStatus, (Available, 0), (UnavailableDisabled, 1), (UnavailableOther, 2));

struct PushMessage {
    struct Notification {
        std::string Title, Body;
    };
    std::optional<Notification> Notification;
    std::string From, Link;
    AnalyticsParameters Data;
};

// How a call to the services has ended.
struct ServiceOutcome {
    bool IsCanceled = false;
    std::vector<std::string> Errors;
    std::string Value;
};

// The device's service for push messages, analytics and crash reports. This one sends nothing anywhere: it
// keeps the latest of what it is told. It answers on the main thread, in a later frame.
class MobileServices : public Foundation::Singleton<MobileServices> {
  public:
    struct AnalyticsEvent {
        std::string Name;
        AnalyticsParameters Parameters;
        bool operator==(const AnalyticsEvent&) const = default;
    };
    using Call = Platform::Later<ServiceOutcome>;
    static constexpr size_t MostKept = 200;

    Platform::Later<DependencyStatus> CheckDependencies() const;
    DependencyStatus Status = DependencyStatus::Available;

    bool TokenRegistrationOnInit = false;
    Call RequestPermission() const;
    Call Subscribe(const std::string& topic);
    Call Unsubscribe(const std::string& topic);
    Call GetToken() const;
    Call DeleteToken();
    std::string Token;
    std::set<std::string> Topics;
    Platform::Event<const PushMessage&> MessageReceived;
    Platform::Event<const std::optional<std::string>&> TokenReceived;

    // From any thread.
    void AddCrashLog(std::string line);
    std::deque<std::string> CrashLog() const;
    std::string CrashUserId;
    std::map<std::string, std::string> CrashKeys;

    void LogEvent(AnalyticsEvent event);
    std::deque<AnalyticsEvent> Events;
    std::string AnalyticsUserId;
    std::map<std::string, std::string> UserProperties;

  private:
    friend Singleton;
    MobileServices() = default;
    ~MobileServices() = default;

    mutable std::mutex _crashLogLock;
    std::deque<std::string> _crashLog;
};

}
