#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/scene/Singletons.h"

namespace Tovanel::Events {
struct QuestGroupFirstClearEvent;
}

namespace App {

class IAdSdk;

// Reports the milestones of the play. What happens before the service is ready waits for the first event
// after that.
class AdSdk : public Platform::SingletonComponent<AdSdk> {
  public:
    static constexpr Platform::SingletonOptions Options{.Persistent = true};

    ENUM(EventType, (Purchase, 0), (CharLogin, 1), (CharCreate, 2), (TutorialComplete, 3),
         (QuestChapterClear, 4), (JobGet, 5), (RarityItemGet, 6), (GachaExecute, 7), (JobLevelAchieved, 8),
         (WeaponLevelAchieved, 9), (Test, 10));
    // Bits: an event goes to every back end that has one of those asked for.
    enum SDKKind : int32_t { None = 0, MobileServices = 2, All = 0xFFFFFF };
    // None is an event without parameters; an empty list sends nothing.
    using Values = std::optional<std::vector<std::pair<std::string, std::string>>>;

    // True when parameters were sent. Each knows which of its occasions are milestones.
    static bool SendPurchaseEvent(int64_t price, int32_t stoneCount);
    static bool SendCharLoginEvent(int64_t resultCode);
    static bool SendCharCreateEvent(int32_t race);
    static bool SendTutorialCompleteEvent();
    static bool SendQuestChapterClearEvent(int32_t chapterId);
    static bool SendJobGetEvent(int64_t jobId);
    static bool SendRarityItemGetEvent(int32_t rarity, int64_t itemId);
    static bool SendGachaExecuteEvent(int32_t gachaKind, int64_t gachaId, std::optional<int64_t> gachaItemId);
    static bool SendJobLevelAchievedEvent(int64_t jobId, int32_t jobLevel);
    static bool SendWeaponLevelAchievedEvent(int32_t weaponKind, int64_t beforeLevel, int64_t afterLevel,
                                             int64_t itemId);
    // Nothing uses it yet.
    static bool SendTestEvent(int32_t first, int32_t second);

    // How many parameters were sent.
    int32_t SendEvent(EventType eventType, Values values, SDKKind sdkKind);
    // With one parameter, which has the event's name where the sub-name is empty.
    int32_t SendEvent(EventType eventType, std::string eventSubName, std::string value, SDKKind sdkKind);
    // The same under a name of one's own. Nothing uses it yet.
    int32_t SendRawEvent(std::string eventName, Values values, SDKKind sdkKind);
    bool IsInitialized();
    void Initialize();
    // Sends what has waited, and tells how many those were; -1 while the back ends are not ready.
    int32_t DelayStackAction();

    AdSdk();
    ~AdSdk() override;
    void OnStart() override;

  private:
    using Sending = Platform::Delegate<int32_t(IAdSdk&)>;
    struct Waiting {
        Sending Send;
        SDKKind Kinds;
    };

    int32_t SendOrKeep(Waiting event);
    int32_t SendNow(const Waiting& event);
    bool OnQuestGroupFirstClearEvent(Tovanel::Events::QuestGroupFirstClearEvent& event);

    std::vector<std::unique_ptr<IAdSdk>> _sdkList;
    std::vector<Waiting> _delayed;
    bool _sdksInitialized = false;
};

// A service that takes analytics events. Each way of sending tells how many parameters went, or -1.
class IAdSdk {
  public:
    virtual ~IAdSdk() = default;
    virtual AdSdk::SDKKind GetSDKKind() const = 0;
    virtual bool IsInitialized() const = 0;
    virtual int32_t SendEvent(AdSdk::EventType eventType, const std::string& eventSubName,
                              const std::string& value) = 0;
    virtual int32_t SendEvent(AdSdk::EventType eventType, const AdSdk::Values& values) = 0;
    virtual int32_t SendRawEvent(const std::string& eventName, const std::string& eventSubName,
                                 const std::string& value) = 0;
    virtual int32_t SendRawEvent(const std::string& eventName, const AdSdk::Values& values) = 0;
};

}
