/*
 * Drives the layers that lie over the screens with simulated fingers, some tests also moving the
 * clock on by hand: touch blocks, the busy mark, the fade, the loading screen, notifications, the
 * ground of a menu and ceilings. TouchBlock, Busy and BusyIfSlow are holders that work by being
 * alive, so where a holder is declared, released or goes out of scope is part of what is tested.
 * What they hold is shared state that the tests read back through TouchBlocker, ProcessingScreen
 * and the fade view. The waits are chosen to fall just before or after a moment at which something
 * has to change.
 */
#include "app/session/LoadingScreenController.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/notices/SimpleNotificationView.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Search.h"
#include "platform/system/Device.h"
#include "platform/ui/Canvas.h"
#include "tests/data/LogLines.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIMenuBg.h"
#include "ui/widgets/Ceiling.h"

namespace Tovanel::UI {

namespace {

using Overlays = UiTest;

// Both blocks begin together, one for 60 and one for 5 seconds. After 59.1 seconds the shorter is
// long past its time, yet the log must be free of the code; at 60.1 the longer has run out as well
// and the code appears.
TEST_F(Overlays, TheLatestDeadlineOfTouchBlocksLeadsToTheErrorPath) {
    const LogLines log;
    const auto hasFailed = [&] { return log.Text().find("805000000") != std::string::npos; };
    const TouchBlock longer(60), shorter(5);
    Clock::PassRealTime(59);
    Fingers::Wait(0.1);
    EXPECT_FALSE(hasFailed());
    Fingers::Wait(1);
    EXPECT_TRUE(hasFailed());
}

TEST_F(Overlays, TheGroundOfAMenuGrowsWithTheWindow) {
    UIMenuBg& ground = UIMenuBg::Create(Show(R"({"fill": 0})"));
    const auto heightOf = [&](const char* part) {
        return Need(Need(ground.Object().ChildByName(part)).Get<Rectangle>()).Height();
    };
    ground.Show();
    Fingers::Wait(0.1);
    EXPECT_EQ(heightOf("Top"), 0);
    // Of the 2400, twice 240 goes to the two parts and 1920 stays between them. The menu is
    // already showing, so its parts have to follow a change that comes later.
    Device::SetScreen({.Height = 2400});
    Fingers::Wait(0.1);
    EXPECT_EQ(heightOf("Top"), 240);
    EXPECT_EQ(heightOf("Bottom"), 240);
}

TEST_F(Overlays, WaitsThatFollowEachOtherHaveTheirTimeEach) {
    const LogLines log;
    for (int waits = 0; waits < 3; ++waits) {
        // Ends with its round. The three waits come to 75 seconds together, which would count as
        // one long wait if time ran on from one holder to the next.
        const Busy busy;
        Clock::PassRealTime(25);
        Fingers::Wait(0.1);
    }
    EXPECT_EQ(log.Text().find("805000000"), std::string::npos);
}

TEST_F(Overlays, WhatACleanUpHasDroppedReleasesNothingOfOthers) {
    TouchBlock former, strong(TouchBlock::Strong, 0);
    Busy busy;
    // Drops the ordinary block and the busy mark, but the strong block outlives it and goes by its
    // own Release.
    TouchBlocker::Get()->Cleanup();
    ProcessingScreen::Get()->Cleanup();
    EXPECT_TRUE(TouchBlocker::IsBlocking());
    strong.Release();
    EXPECT_FALSE(TouchBlocker::IsBlocking());

    // Taken after the clean-up, while the two old holders still exist. If their late Release and
    // Hide were counted, they would take away the hold of this one. The second of waiting gives a
    // wrong hiding time to finish.
    const Busy later;
    former.Release();
    busy.Hide();
    Fingers::Wait(1);
    EXPECT_TRUE(TouchBlocker::IsBlocking() && ProcessingScreen::Get()->IsShowing());
}

TEST_F(Overlays, BusyStaysForAMomentAtLeastAndUntilItsLastHolderLetsGo) {
    Busy().Hide();
    // The holder let go at once, yet the mark is still there after 0.35 seconds. The next two
    // holders come 0.1 later, so they have to bring back a mark that is already on its way out.
    Fingers::Wait(0.35);
    EXPECT_TRUE(Fingers::Shows("Mark"));
    // While it hides.
    Fingers::Wait(0.1);
    Busy first, second;
    first.Hide();
    Fingers::Wait(1);
    EXPECT_TRUE(Fingers::Shows("Mark") && TouchBlocker::IsBlocking());
    second.Hide();
    Settle();
    EXPECT_FALSE(Fingers::Shows("Mark"));
}

TEST_F(Overlays, OnlyAWaitThatLastsIsShownAndItTakesNoTouchesByItself) {
    // An optional, so that the test can end the wait in its midst with reset. Nothing shows at 0.4
    // seconds, the mark does at 0.8.
    std::optional<BusyIfSlow> slow(std::in_place);
    Fingers::Wait(0.4);
    EXPECT_FALSE(Fingers::Shows("Mark"));
    Fingers::Wait(0.4);
    EXPECT_TRUE(Fingers::Shows("Mark") && !TouchBlocker::IsBlocking());
    // The mark has to be drawn above the fade, or it could not be seen on a dark screen.
    EXPECT_GT(ProcessingScreen::Get()->Object().Get<Canvas>()->sortingOrder,
              UIManager::Get()->GetUIRoot("FadeView")->Canvas().sortingOrder);
    {
        const Busy busy;
        EXPECT_TRUE(TouchBlocker::IsBlocking());
    }
    // The inner Busy has gone and taken its touch block along; the mark stays because the slow
    // wait still holds it.
    Fingers::Wait(0.1);
    EXPECT_TRUE(Fingers::Shows("Mark") && !TouchBlocker::IsBlocking());
    slow.reset();
    Fingers::WaitUntilGone("Mark");
    EXPECT_FALSE(TouchBlocker::IsBlocking());
}

TEST_F(Overlays, AFadeBlocksTouchesAndMayBeTurnedRoundHalfWay) {
    Routine<> out = UIManagerUtility::DoFadeOut(1);
    // The first step starts the routine, which is then left unfinished on purpose. Half of its one
    // second makes the black half opaque.
    out.Step();
    Fingers::Wait(0.5);
    EXPECT_TRUE(TouchBlocker::IsBlocking());
    EXPECT_NEAR(FindByName("BlackGraphic")->Get<Graphic>()->GetColor().a, 0.5f, 0.05f);
    Finish(UIManagerUtility::DoFadeIn(0.1f));
    EXPECT_TRUE(TouchBlocker::IsBlocking()) << "until whoever darkened the screen has gone on";
    Finish(std::move(out));
    EXPECT_FALSE(TouchBlocker::IsBlocking());
    // Longer than what was left of the fade out, so if that were still running it would have
    // darkened the screen again.
    Fingers::Wait(1);
    EXPECT_TRUE(UIManagerUtility::GetFadeView()->IsAlreadyFadeIn());
}

TEST_F(Overlays, TheLoadingScreenGoesIntoTheDarkHoweverSoonItIsHidden) {
    LoadingScreenController& loading = *LoadingScreenController::Get();
    // Lives through both rounds. In the second, which lasts a second, its own mark would be due,
    // and the loading screen has to keep it away.
    const BusyIfSlow slow;
    for (const double shown : {0.0, 1.0}) {
        Finish(loading.Show());
        // A second Show on a screen that is already up has to come to an end too.
        Finish(loading.Show());
        if (shown > 0) Fingers::Wait(shown);
        EXPECT_TRUE(Fingers::Shows("読み込み中"));
        EXPECT_FALSE(Fingers::Shows("ProcessingScreen/Mark")) << "one symbol is enough";
        Finish(loading.Hide());
        EXPECT_FALSE(loading.IsShowing() || Fingers::Shows("読み込み中") || TouchBlocker::IsBlocking());
        EXPECT_FALSE(UIManagerUtility::GetFadeView()->IsAlreadyFadeIn());
        // Hiding leaves the screen dark, so the next round needs it light again.
        Finish(UIManagerUtility::DoFadeIn(0));
    }
}

TEST_F(Overlays, ABurstOfNotificationsIsShownInOrderThreeAtATime) {
    for (const char* root : {"SimpleNotification", "BattleUI"}) MakeRoot(root);
    Events::SimpleNotificationEvent::Post(-1);
    for (const char* text : {"1", "2", "3", "4", "5", "6"}) Events::SimpleNotificationEvent::DebugPost(text);
    const auto shown = [] {
        // Ordered by height, so the messages are read from the lowest up. Two views at the same
        // height would overwrite each other and a character would be missing.
        std::map<float, std::string> byHeight;
        for (const SimpleNotificationView* view : FindAll<SimpleNotificationView>())
            if (!view->IsHided()) byHeight[view->Object().LocalPosition().y] = view->Notification().Message;
        std::string fromBelow;
        for (const auto& [height, message] : byHeight) fromBelow += message;
        return fromBelow;
    };
    Fingers::Wait(0.85);
    // The first of the burst stands highest, and the -1 posted before it has left no trace. The
    // other three follow when these have gone.
    EXPECT_EQ(shown(), "321");
    Fingers::Wait(1.5);
    EXPECT_EQ(shown(), "654");
    Fingers::Wait(3);
    EXPECT_EQ(shown(), "");

    constexpr int32_t NotNow = 80000000, NotEnoughMp = 80000001;
    constexpr const char* News = R"({"CanvasGroup": {}, "Announcement": {"takesTheBannersPlace": true}})";
    for (int taps = 0; taps < 5; ++taps) {
        Events::SimpleNotificationEvent::DebugPost("7");
        Fingers::Wait(1);
        EXPECT_EQ(shown(), "7") << "once, for as long as he taps";
    }
    for (const char* text : {"8", "7"}) Events::SimpleNotificationEvent::DebugPost(text);
    Fingers::Wait(0.8);
    // The older 7 is still there, but an 8 came after it, so the new 7 gets a place of its own
    // below.
    EXPECT_EQ(shown(), "787") << "the latest of two opposites stands lowest";
    Fingers::Wait(3.5);
    for (const char* text : {"8", "7", "8", "7", "8", "7"}) Events::SimpleNotificationEvent::DebugPost(text);
    Fingers::Wait(1.5);
    EXPECT_EQ(shown(), "78") << "each of two once, however long he taps on both";
    Fingers::Wait(3.5);

    Events::SimpleNotificationEvent::DebugPost("8");
    Fingers::Wait(0.2);
    SceneObject& news = Show(News);
    Events::SimpleNotificationEvent::DebugPost("9");
    Fingers::Wait(0.5);
    EXPECT_EQ(shown(), "") << "over greater news";
    for (const int32_t why : {NotNow, NotEnoughMp, NotNow, NotEnoughMp})
        Events::SimpleNotificationEvent::Post(why);
    Fingers::Wait(0.7);
    EXPECT_EQ(shown(), "MPが足りません") << "above the hand of cards, the latest alone";
    Fingers::Wait(3);
    Destroy(&news);
    Fingers::Wait(0.8);
    // Both were posted more than four seconds ago, longer than the 3.5 that cleared the others
    // above. Time spent under the news does not use them up, while the message about MP is not
    // shown again.
    EXPECT_EQ(shown(), "98") << "what is still of use";
}

TEST_F(Overlays, WhatHangsFromTheTopIsACeilingOnlyForWhatIsBelowIt) {
    SceneObject& goals = Show(R"({"CanvasGroup": {}, "fill": 0, "children": [
        {"Ceiling": {}, "size": [540, 480], "at": "UpperLeft"}
    ]})");
    Fingers::Wait(0.1);
    // The ceiling is 480 high, a quarter of 1920, so its lower edge lies at 0.75. It covers the
    // left half, which the span from 0.1 to 0.6 touches and the one from 0.6 to 1 does not.
    EXPECT_NEAR(Ceiling::HeightOver(0.1f, 0.6f), 0.75f, 0.01f);
    EXPECT_EQ(Ceiling::HeightOver(0.6f, 1), 1);
    goals.Get<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(Ceiling::HeightOver(0.1f, 0.6f), 1) << "out of sight";
}

}

}
