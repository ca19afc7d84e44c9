/*
 * Tests the information panel at the top of the screen: how it is dragged, collapsed, drawn out by
 * its tabs, and how it gives way to quests, speech and the back key. The tests measure its height
 * before and after each gesture and compare the two, so they depend on no fixed size except an
 * upper bound for the collapsed panel. The panel moves over some time, so a gesture is followed by
 * a short Pass before the height is read. Changes of field also need WaitForField.
 */
#include "app/session/AccountAgent.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "features/profile/panel/GeneralInformationTabView.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "tests/TestGame.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

namespace {

using TabType = GeneralInformationTabView::TabType;

class InformationPanel : public TestGame {
  protected:
    // The height is that of the parent of the adjuster's object, not of the object itself.
    static float Height() {
        return GeneralInformationAdjuster::Get(false)->Object().Parent()->Get<Rectangle>()->Height();
    }
    static float LevelOfFieldName() { return Sight::PlaceOf(Fingers::WaitFor("FieldNameText")).value().Y; }
    static TabType CurrentTab() {
        return UIManager::Get()
            ->GetUIBehaviour<GeneralInformationTabView>("GeneralInformationWindow")
            ->CurrentState();
    }
    // Screen heights grow upwards, so a positive way lowers the handle and a negative one raises
    // it. The goal is kept one pixel inside the screen, which lets a caller pass a way that is
    // longer than the screen.
    void DragHandleDown(float way) {
        const glm::vec2 handle = Fingers::PlaceOf("PanelHandle");
        Fingers::Drag(handle, {handle.x, std::clamp(handle.y - way, 1.0f, Device::ScreenHeight() - 1.0f)},
                      0.2);
        Pass(0.4);
    }
    void TapHandleTwice() {
        // The place is taken once, before the first tap, so both taps hit the same spot.
        const glm::vec2 handle = Fingers::PlaceOf("PanelHandle");
        Fingers::Tap(handle);
        Fingers::Tap(handle);
        Pass(0.6);
    }
};

TEST_F(InformationPanel, LateNewsHoldNobodyUp) {
    servers->Tell("/news late 12");
    Enter();
    const double arrival = Clock::RealTime();
    Fingers::Tap("FriendTab");
    // The news are held back for longer than the 3 seconds allowed here, so the tap on another tab
    // can't have waited for them.
    EXPECT_LT(Clock::RealTime(), arrival + 3);
    Fingers::Tap("NewsTab");
    Fingers::WaitFor("港町ルルカ、開港！", 15);
}

TOUR(InformationPanel, ThePanelIsDraggedAndCollapsedAndTakesWhatHangsBelowItAlong) {
    Enter();
    EXPECT_EQ(CurrentTab(), TabType::News);
    const float first = Height(), nameAtFirst = LevelOfFieldName();
    NotePicture("panel: at first");

    TapHandleTwice();
    const float collapsed = Height();
    NotePicture("panel: collapsed");
    EXPECT_LT(collapsed, 200);
    // What hangs below the panel rises by as much as the panel shrinks, with one pixel allowed for
    // rounding.
    EXPECT_NEAR(LevelOfFieldName(), nameAtFirst + first - collapsed, 1);
    GeneralInformationAdjuster::Get(false)->AutoResize();
    Pass(0.6);
    EXPECT_EQ(Height(), first);

    // It comes back as tall as it was, but never lower than at first.
    for (const float way : {300, -450}) {
        DragHandleDown(way);
        const float dragged = Height();
        EXPECT_EQ(dragged > first, way > 0);
        TapHandleTwice();
        EXPECT_EQ(Height(), collapsed);
        TapHandleTwice();
        // Dragged down by 300, the panel is taller than at first and comes back to that height.
        // Dragged up by 450, it is lower than at first, and the larger value, the first height, is
        // what comes back.
        EXPECT_EQ(Height(), std::max(dragged, first));
    }

    // The way is cut off at the upper edge of the screen; dragging that far has to give the same
    // height as two taps on the handle.
    DragHandleDown(-2000);
    EXPECT_EQ(Height(), collapsed);
    Fingers::Tap("TalkTab");
    Pass(0.6);
    EXPECT_EQ(CurrentTab(), TabType::Talk);
    EXPECT_GT(Height(), first);
    NotePicture("panel: drawn out by a tab");
    // A tap on the tab that is already open works as a switch: the first puts the panel back, the
    // second draws it out again.
    for (const bool isOut : {false, true}) {
        Fingers::Tap("TalkTab");
        Pass(0.6);
        EXPECT_EQ(Height() > first, isOut);
    }

    EXPECT_FALSE(Fingers::Shows("GuildCoin"));
    Fingers::Tap("CurrencySwitch");
    Fingers::WaitFor("GuildCoin");
    NotePicture("panel: currencies");
    Fingers::Tap("PanelHandle");
    Fingers::WaitUntilGone("GuildCoin");

    // It makes room for a quest, whose goals in turn give way to it rather than cover the player.
    const float inTown = Height();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    servers->Stage.SendTo(me, 2);
    Pass(1);
    WaitForField();
    EXPECT_EQ(Height(), collapsed);
    // Out in the field the same switch works from the collapsed height. The height left behind in
    // town has to return with the player, whatever was done to the panel meanwhile.
    for (const bool isOut : {true, false}) {
        Fingers::Tap("TalkTab");
        Pass(0.6);
        EXPECT_EQ(Height() > collapsed, isOut);
    }
    servers->Stage.SendTo(me, 1);
    Pass(1);
    WaitForField();
    EXPECT_EQ(Height(), inTown);

    servers->Stage.StartQuest(me, 303);
    HurryUntil([] { return Fingers::Shows("QuestName"); }, "the quest");
    NotePicture("panel: in a quest", 7);
    // The drawn-out panel hides the quest's goals, and two taps on the handle make room again.
    Fingers::Tap("TalkTab");
    Fingers::WaitUntilGone("QuestName");
    NotePicture("panel: drawn out in a quest");
    TapHandleTwice();
    Fingers::PlaceOf("InformationButton");
}

TEST_F(InformationPanel, IsOutOfSightWhileSomebodySpeaksInItsPlaceButNotForWhoReadsIt) {
    Enter();
    for (const bool isDrawnOut : {false, true}) {
        // The first round leaves the panel at its usual height, where it has to vanish during the
        // speech. In the second it was pulled down by hand and has to stay.
        if (isDrawnOut) DragHandleDown(100);
        Fingers::Tap("TalkSign/Button");
        Fingers::WaitFor("CommentText");
        Pass(0.5);
        EXPECT_EQ(Fingers::Shows("InformationPanel"), isDrawnOut);
        // What is read stands below him.
        if (isDrawnOut) EXPECT_LT(Fingers::PlaceOf("TalkTab").y, Fingers::PlaceOf("CommentText").y);
        NotePicture("panel: somebody speaks");
        Pass(0.6);
        Fingers::Tap("TextBalloon");
        Fingers::Tap("TextBalloon");
        Fingers::WaitUntilGone("CommentText");
        Fingers::WaitFor("InformationPanel");
    }
}

TEST_F(InformationPanel, IsOutOfTheWayWhenAQuestBegins) {
    Enter();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    servers->Stage.SendTo(me, 2);
    Pass(1);
    WaitForField();
    // The panel is drawn out before the quest starts. Since it hides the goals in that state, they
    // can be seen only if it draws back by itself.
    Fingers::Tap("TalkTab");
    Pass(0.6);
    servers->Stage.StartQuest(me, 202);
    HurryUntil([] { return Fingers::Shows("QuestName"); }, "the quest's goals");
}

TEST_F(InformationPanel, ComesBackAfterAQuestInTheTown) {
    Enter();
    const float first = Height();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    // This quest starts from the town, and the way back has to restore the height that was
    // measured before it.
    servers->Stage.StartQuest(me, 205);
    HurryUntil([] { return Fingers::Shows("QuestName"); }, "the quest's goals");
    Pass(1);
    EXPECT_LT(Height(), first);
    servers->Stage.SendTo(me, 1);
    Pass(1);
    WaitForField();
    EXPECT_EQ(Height(), first);
}

TEST_F(InformationPanel, StaysWhileAStoryIsToldAtTheBoard) {
    Enter();
    const float first = Height();
    // The quest has to be cleared first, as the board is asked to show its story once more.
    servers->Stage.MarkCleared(App::AccountAgent::CurrentCharacterId(), {201});
    Fingers::Tap("QuestBoardButton");
    Fingers::Tap("QuestBanner_2");
    Fingers::Tap("QuestMapNode_201");
    Fingers::Tap("もう一度見る");
    Fingers::Tap("スキップ");
    Fingers::WaitFor("もう一度見る");
    Fingers::Tap("Leave");
    Fingers::WaitFor("MenuButton");
    Pass(1);
    EXPECT_EQ(Height(), first);
}

TEST_F(InformationPanel, IsPushedBackByEscapeBeforeTheGameAsksWhetherToEnd) {
    Enter();
    const float first = Height();
    DragHandleDown(300);
    Fingers::Back();
    Pass(0.6);
    EXPECT_EQ(Height(), first);
    Fingers::Tap("CurrencySwitch");
    Fingers::WaitFor("GuildCoin");
    Fingers::Back();
    Fingers::WaitUntilGone("GuildCoin");
    // One step back closes one thing: first the panel pulled down, then the currencies. With
    // nothing left open, the third brings the dialog.
    EXPECT_FALSE(Fingers::Shows("Dialog"));
    Fingers::Back();
    Fingers::Tap("Dialog/キャンセル");
    Fingers::WaitUntilGone("Dialog");

    const int64_t me = App::AccountAgent::CurrentCharacterId();
    // Compares with the height found on entry, so the same check serves in the field and in a
    // quest, where the panel rests at a height of its own.
    const auto expectToBePushedBack = [this] {
        const float outside = Height();
        Fingers::Tap("TalkTab");
        Pass(0.6);
        EXPECT_GT(Height(), outside);
        Fingers::Back();
        Pass(0.6);
        EXPECT_EQ(Height(), outside);
    };
    servers->Stage.SendTo(me, 2);
    Pass(1);
    WaitForField();
    expectToBePushedBack();
    servers->Stage.StartQuest(me, 202);
    HurryUntil([] { return Fingers::Shows("QuestName"); }, "the quest's goals");
    Pass(7);
    expectToBePushedBack();
    // With the panel already back in its place, this step reaches the quest and offers to give it
    // up.
    Fingers::Back();
    Fingers::WaitFor("あきらめる");
}

}

}
