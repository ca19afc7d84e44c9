/*
 * Checks which analytics events and log lines reach the mobile services, and when. The fixture
 * creates the ad component at once but leaves the service unchecked, so a test can act before and
 * after CheckTheService. Events sent too early are held back and go out ahead of the next one that
 * can be sent. The last test stands apart and checks which reports the error handler passes to its
 * listeners and how it logs them.
 */
#include <gtest/gtest.h>

#include "app/session/ErrorHandler.h"
#include "app/session/analytics/AdSdk.h"
#include "app/session/analytics/MobileServicesManager.h"
#include "foundation/Reset.h"
#include "platform/frame/Loop.h"
#include "tests/data/LogLines.h"

using namespace App;
using namespace Platform;

namespace {

struct Analytics : testing::Test {
    Analytics() { Create("Ads")->Add<AdSdk>(); }
    // The components and the service are reached through static access, so what one test leaves
    // there would carry over into the next.
    ~Analytics() override { Foundation::ResetForTests(); }

    static void CheckTheService() {
        Create("Services")->Add<MobileServicesManager>()->InitCheck(true);
        // The step lets the loop act on the check before the test goes on.
        Loop::Step(0.1);
    }
};

}

TEST_F(Analytics, EventsWaitForTheServiceAndKeepTheirOrder) {
    // False means not sent now, but the event is kept, as the list further down shows.
    EXPECT_FALSE(AdSdk::SendCharLoginEvent(0));
    EXPECT_FALSE(AdSdk::SendTutorialCompleteEvent());
    CheckTheService();
    // A usable service does not flush the held events by itself; the next send does, with the
    // oldest first.
    EXPECT_TRUE(MobileServices::Get().Events.empty());
    EXPECT_TRUE(AdSdk::SendGachaExecuteEvent(2, 7, std::nullopt));
    // The missing third argument of the gacha event arrives as an empty value rather than being
    // left out.
    const std::deque<MobileServices::AnalyticsEvent> sent = {
        {"login", {{"method", "0"}}},
        {"tutorial_complete", {}},
        {"spend_virtual_currency", {{"item_name", "7"}, {"virtual_currency_name", "2"}, {"value", ""}}}};
    EXPECT_EQ(MobileServices::Get().Events, sent);
}

TEST_F(Analytics, ASingleValueGoesUnderItsSubNameOrTheEventsOwn) {
    CheckTheService();
    AdSdk& ads = *AdSdk::Get(true);
    EXPECT_EQ(ads.SendEvent(AdSdk::EventType::JobGet, "group_id", "3", AdSdk::All), 1);
    // With an empty sub-name the value goes under the event's own name, here join_group.
    EXPECT_EQ(ads.SendEvent(AdSdk::EventType::JobGet, "", "3", AdSdk::All), 1);
    const std::deque<MobileServices::AnalyticsEvent> sent = {{"join_group", {{"group_id", "3"}}},
                                                             {"join_group", {{"join_group", "3"}}}};
    EXPECT_EQ(MobileServices::Get().Events, sent);
}

TEST_F(Analytics, OnlyMilestonesAreReported) {
    CheckTheService();
    // An event is sent when a milestone lies above the old level and not above the new one. From 4
    // to 5 reaches 5 and from 7 to 10 reaches 10, but 6 to 9 passes none, and 10 to 14 starts on
    // one already reached.
    const struct {
        int before, after;
        bool sent;
    } weapons[] = {{4, 5, true}, {3, 10, true}, {7, 10, true}, {5, 5, false}, {6, 9, false}, {10, 14, false}};
    for (const auto& w : weapons)
        EXPECT_EQ(AdSdk::SendWeaponLevelAchievedEvent(1, w.before, w.after, 1), w.sent)
            << w.before << " " << w.after;
    EXPECT_FALSE(AdSdk::SendRarityItemGetEvent(19, 1));
    EXPECT_TRUE(AdSdk::SendRarityItemGetEvent(20, 1));
    // Level 12 is past a milestone but is not one itself, so only 10 is sent.
    EXPECT_FALSE(AdSdk::SendJobLevelAchievedEvent(1, 12));
    EXPECT_TRUE(AdSdk::SendJobLevelAchievedEvent(1, 10));
}

TEST_F(Analytics, TheLogReachesTheCrashReportsOnceTheServiceIsUsable) {
    Log::Info("before");
    CheckTheService();
    Log::Info("after");
    const auto lines = MobileServices::Get().CrashLog();
    // Lines logged before the service was usable are not handed over later, unlike events.
    EXPECT_EQ(std::ranges::count(lines, "before"), 0);
    EXPECT_EQ(lines.back(), "after");
}

TEST_F(Analytics, AServiceThatCannotRunGetsNothing) {
    // Must be set before the check, which decides whether the service may be used.
    MobileServices::Get().Status = DependencyStatus::UnavailableDisabled;
    CheckTheService();
    EXPECT_FALSE(AdSdk::SendCharLoginEvent(0));
    EXPECT_FALSE(MobileServicesManager::Get(false)->EntryTopicString("news"));
    EXPECT_TRUE(MobileServices::Get().Events.empty() && MobileServices::Get().CrashLog().empty());
}

TEST(ErrorHandler, OnlyErrorsReachItsListeners) {
    const LogLines log;
    std::vector<std::string> heard;
    const Subscription listening =
        ErrorHandler::Error.Add([&](const ErrorParams& error) { heard.push_back(error.Message); });
    ErrorHandler::AddDevError("Missing {0}", {"x"});
    // The type inside the parameters does not matter: a warning is logged but not passed to
    // listeners, even when it says Error.
    ErrorHandler::AddWarning({ErrorType::Error, "h", "m"});
    // AddError takes its text literally, so the double braces survive, while AddDevError fills in
    // {0}.
    ErrorHandler::AddError("{{as it is}}");
    EXPECT_EQ(heard, std::vector<std::string>{"{{as it is}}"});
    EXPECT_EQ(log.Text(),
              "[AddDevError] message=Missing x\n[AddWarning] header=h message=m\n[AddError] message={{as it "
              "is}}\n");
}
