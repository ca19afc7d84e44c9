/*
 * Turns moments of play into named analytics events with text parameters and passes them to the
 * back ends. The static functions decide whether an occasion counts and build its parameters; Send
 * fetches the singleton, whose SendEvent wraps the call in a closure with the back ends it is
 * meant for. While the back ends are not ready, the closure waits in _delayed. The first call that
 * finds them ready sends what has waited before its own event, so the order of play is kept.
 */
#include "app/session/analytics/AdSdk.h"

#include <algorithm>

#include "app/session/analytics/MobileServicesManager.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Lookup.h"
#include "platform/scene/ComponentFields.h"

namespace App {

using namespace Platform;
using std::to_string;
using Tovanel::Events::QuestGroupFirstClearEvent;

COMPONENT(AdSdk);

namespace {

using enum AdSdk::EventType;

// Inclusive: an item of rarity 20 is reported, one of 19 is not.
constexpr int32_t LeastReportedRarity = 20;
// Shared by job and weapon levels.
constexpr int32_t LevelsOfAMilestone = 5;

// The names the service receives. A type without a row here is logged by NameOfEvent and answered
// with -1, so a new event type needs a row too.
constexpr std::pair<AdSdk::EventType, const char*> EventNames[] = {
    {Purchase, "ecommerce_purchase"},
    {CharLogin, "login"},
    {CharCreate, "sign_up"},
    {TutorialComplete, "tutorial_complete"},
    {QuestChapterClear, "unlock_achievement"},
    {JobGet, "join_group"},
    {RarityItemGet, "view_item"},
    {GachaExecute, "spend_virtual_currency"},
    {JobLevelAchieved, "level_up"},
    {WeaponLevelAchieved, "view_item_list"},
    {Test, "post_score"},
};

class AdSdkMobileServices final : public IAdSdk {
  public:
    AdSdk::SDKKind GetSDKKind() const override { return AdSdk::MobileServices; }

    // The manager is asked for only once it is known to exist. Its flag turns true when its
    // dependency check has succeeded, and that is what ends the waiting in AdSdk.
    bool IsInitialized() const override {
        return MobileServicesManager::Exists() && MobileServicesManager::Get(false)->IsSystemEnable();
    }

    int32_t SendEvent(AdSdk::EventType type, const std::string& subName, const std::string& value) override {
        const char* const name = NameOfEvent(type);
        return name ? SendRawEvent(name, subName, value) : -1;
    }

    int32_t SendEvent(AdSdk::EventType type, const AdSdk::Values& values) override {
        const char* const name = NameOfEvent(type);
        return name ? SendRawEvent(name, values) : -1;
    }

    int32_t SendRawEvent(const std::string& name, const std::string& subName,
                         const std::string& value) override {
        // The parameter needs a key, so the event's own name fills in: name "login", no sub-name
        // and value "5" give the one parameter login = 5.
        return SendRawEvent(name, AnalyticsParameters{{subName.empty() ? name : subName, value}});
    }

    int32_t SendRawEvent(const std::string& name, const AdSdk::Values& values) override {
        const int32_t count = values ? int32_t(values->size()) : 0;
        // No value at all means an event without parameters, which is logged; a list that is
        // present but empty is held back. Both return 0, and both leave the line in the log below.
        if (!values || count > 0)
            MobileServices::Get().LogEvent({name, values.value_or(AnalyticsParameters())});
        Log::Info(Format("Analytics event {0} with {1} parameters", name, count));
        return count;
    }

  private:
    static const char* NameOfEvent(AdSdk::EventType type) {
        const char* const none = nullptr;
        const char* const name = Lookup(EventNames, type, none);
        if (!name) Log::Info(Format("The analytics event {0} has no name", type));
        return name;
    }
};

// True only if at least one parameter went out at once. An event that has to wait gives 0 and one
// without a name gives -1, so both come back as false.
bool Send(AdSdk::EventType type, AnalyticsParameters parameters) {
    AdSdk* const sdk = AdSdk::Get(true);
    // An empty list would be held back by SendRawEvent, so it becomes "no value" here. This is how
    // the tutorial event gets out, though its result is still false, because it has no parameters
    // to count.
    const AdSdk::Values values = parameters.empty() ? AdSdk::Values() : std::move(parameters);
    return sdk && sdk->SendEvent(type, values, AdSdk::MobileServices) > 0;
}

}

bool AdSdk::SendPurchaseEvent(int64_t price, int32_t stoneCount) {
    return Send(Purchase,
                {{"currency", "JPY"}, {"price", to_string(price)}, {"value", to_string(stoneCount)}});
}

bool AdSdk::SendCharLoginEvent(int64_t resultCode) {
    return Send(CharLogin, {{"method", to_string(resultCode)}});
}
bool AdSdk::SendCharCreateEvent(int32_t race) { return Send(CharCreate, {{"method", to_string(race)}}); }
bool AdSdk::SendTutorialCompleteEvent() { return Send(TutorialComplete, {}); }
bool AdSdk::SendJobGetEvent(int64_t jobId) { return Send(JobGet, {{"group_id", to_string(jobId)}}); }

bool AdSdk::SendQuestChapterClearEvent(int32_t chapterId) {
    return Send(QuestChapterClear, {{"achievement_id", to_string(chapterId)}});
}

bool AdSdk::SendRarityItemGetEvent(int32_t rarity, int64_t itemId) {
    // The rarity is tested first, so a lesser item does not even fetch the singleton.
    return rarity >= LeastReportedRarity &&
           Send(RarityItemGet, {{"item_id", to_string(itemId)}, {"item_location_id", to_string(rarity)}});
}

bool AdSdk::SendGachaExecuteEvent(int32_t gachaKind, int64_t gachaId, std::optional<int64_t> gachaItemId) {
    return Send(GachaExecute, {{"item_name", to_string(gachaId)},
                               {"virtual_currency_name", to_string(gachaKind)},
                               {"value", gachaItemId ? to_string(*gachaItemId) : ""}});
}

bool AdSdk::SendJobLevelAchievedEvent(int64_t jobId, int32_t jobLevel) {
    // Looks only at the level reached: 10 is reported, 12 is not.
    return jobLevel % LevelsOfAMilestone == 0 &&
           Send(JobLevelAchieved, {{"character", to_string(jobId)}, {"level", to_string(jobLevel)}});
}

bool AdSdk::SendWeaponLevelAchievedEvent(int32_t weaponKind, int64_t beforeLevel, int64_t afterLevel,
                                         int64_t itemId) {
    // The level reached must be a multiple of five and lie in another step than the one before.
    // From 9 to 10 is sent, as 10 / 5 = 2 differs from 9 / 5 = 1. From 10 to 10 is not, as both
    // give 2, nor is 8 to 12, as 12 is no multiple.
    const bool isMilestone = afterLevel % LevelsOfAMilestone == 0 &&
                             afterLevel / LevelsOfAMilestone != beforeLevel / LevelsOfAMilestone;
    return isMilestone && Send(WeaponLevelAchieved, {{"item_category", to_string(weaponKind)},
                                                     {"origin", to_string(itemId)},
                                                     {"destination", to_string(afterLevel)},
                                                     {"start_date", ""},
                                                     {"end_date", ""}});
}

bool AdSdk::SendTestEvent(int32_t first, int32_t second) {
    return Send(Test, {{"level_name", to_string(first)}, {"level", to_string(second)}});
}

// Constructor and destructor stand here and not in the header, because the list owns IAdSdk
// objects and that class is incomplete where AdSdk is declared.
AdSdk::AdSdk() { _sdkList.push_back(std::make_unique<AdSdkMobileServices>()); }
AdSdk::~AdSdk() = default;

void AdSdk::OnStart() {
    Foundation::EventBus::Subscribe<QuestGroupFirstClearEvent>(
        Bind<&AdSdk::OnQuestGroupFirstClearEvent>(this));
}

bool AdSdk::OnQuestGroupFirstClearEvent(QuestGroupFirstClearEvent& event) {
    SendQuestChapterClearEvent(event.MasterQuestGroupId);
    return true;
}

bool AdSdk::IsInitialized() {
    // Once all back ends have been ready the answer stays true and they are not asked again.
    if (!_sdksInitialized) _sdksInitialized = std::ranges::all_of(_sdkList, &IAdSdk::IsInitialized);
    return _sdksInitialized;
}

// Gives waiting events a chance to go without a new one; SendOrKeep does the same with each event.
void AdSdk::Initialize() {
    Log::Info(Format("AdSdk result:{0}", IsInitialized()));
    DelayStackAction();
}

int32_t AdSdk::DelayStackAction() {
    if (!IsInitialized()) return -1;
    // The queue is emptied before the sending starts, so an event added meanwhile lands in a fresh
    // list and does not disturb the loop.
    const std::vector<Waiting> delayed = std::exchange(_delayed, {});
    for (const Waiting& event : delayed) SendNow(event);
    return int32_t(delayed.size());
}

int32_t AdSdk::SendEvent(EventType eventType, Values values, SDKKind sdkKind) {
    // The closure copies its arguments, since it may run long after the caller has returned.
    return SendOrKeep({[=](IAdSdk& sdk) { return sdk.SendEvent(eventType, values); }, sdkKind});
}

int32_t AdSdk::SendEvent(EventType eventType, std::string eventSubName, std::string value, SDKKind sdkKind) {
    return SendOrKeep({[=](IAdSdk& sdk) { return sdk.SendEvent(eventType, eventSubName, value); }, sdkKind});
}

int32_t AdSdk::SendRawEvent(std::string eventName, Values values, SDKKind sdkKind) {
    return SendOrKeep({[=](IAdSdk& sdk) { return sdk.SendRawEvent(eventName, values); }, sdkKind});
}

int32_t AdSdk::SendOrKeep(Waiting event) {
    // Zero means ready with nothing waiting, so only -1 leads to keeping the event. Older events
    // go out within this call, ahead of the new one.
    if (DelayStackAction() >= 0) return SendNow(event);
    _delayed.push_back(std::move(event));
    return 0;
}

int32_t AdSdk::SendNow(const Waiting& event) {
    int32_t sent = 0;
    for (const auto& sdk : _sdkList) {
        // The kinds are bits: All contains the 2 of MobileServices, None matches no back end. A
        // back end's -1 enters the sum as it is, so with a single back end the caller sees it
        // unchanged.
        if (sdk->GetSDKKind() & event.Kinds) sent += event.Send(*sdk);
    }
    return sent;
}

}
