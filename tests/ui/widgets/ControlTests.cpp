/*
 * Tries out buttons, tabs, radio groups, animations, flicks and a panel with a handle, as a finger
 * or their screen would use them. A test describes its widget as JSON, gets it from the fixture
 * inside a fresh screen, hangs callbacks on it and then taps, drags or waits. In many tests the
 * callbacks write to one shared string, so a single comparison shows what was told, how often and
 * in which order. A good part of the checks is about what must stay silent.
 */
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/CanvasGroup.h"
#include "tests/ui/UiTest.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/TabGroup.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UIFlickOperation.h"
#include "ui/widgets/helpers/VerticalRectAdjuster.h"

namespace Tovanel::UI {

namespace {

class Controls : public UiTest {
  protected:
    // Puts the part into a screen with a CanvasGroup, through which a test can switch off
    // everything on it at once, and returns the first T found below that screen. The screen is
    // kept for the tests that need it.
    template <class T>
    T& Show(const std::string& part) {
        screen =
            Instantiate(Author("Screen", R"({"UIRoot": {}, "CanvasGroup": {}, "children": [)" + part + "]}"));
        return Need(screen->GetBelow<T>());
    }

    Ref<SceneObject> screen;
    std::string heard;
};

constexpr const char* Button = R"({"template": "kit/Button", "text": "OK"})";

TEST_F(Controls, AWiredButtonTakesADoubleTapOnceAndWorksAgain) {
    UIButton& button = Show<UIButton>(Button);
    Wire(button, [&] { heard += "click "; });
    button.OnDisableButtonClick += [&] { heard += "off "; };
    const glm::vec2 place = Fingers::PlaceOf("OK");
    // This press and the tap right behind it make up the double tap and count as one click. The
    // tap after 0.3 seconds is the second click, and the last one meets a screen that is switched
    // off.
    button.Press();
    Fingers::Tap(place);
    Fingers::Wait(0.3);
    Fingers::Tap(place);
    screen->Get<CanvasGroup>()->SetInteractable(false);
    Fingers::Tap(place);
    EXPECT_EQ(heard, "click click off ");
}

TEST_F(Controls, AButtonThatWasLetGoWhileItWasOffNoLongerLooksPressed) {
    const UIButton& button = Show<UIButton>(Button);
    CanvasGroup& group = *screen->Get<CanvasGroup>();
    // The function runs while the finger is down, so the finger is lifted from a button that is
    // off by then. Switched on again, the button must not have kept its pressed look.
    Fingers::Hold("OK", 0.1, [&] {
        EXPECT_EQ(button.CurrentSelectionState(), ButtonState::Pressed);
        group.SetInteractable(false);
    });
    group.SetInteractable(true);
    EXPECT_EQ(button.CurrentSelectionState(), ButtonState::Normal);
}

Routine<> TakeASecond() { co_await Seconds(1); }

TEST_F(Controls, AButtonWithARoutineWaitsForItsEndHoweverThatComes) {
    UIButton& button = Show<UIButton>(Button);
    Component& owner = *screen->Get<CanvasGroup>();
    WireRoutine(owner, button, &TakeASecond);
    EXPECT_TRUE(button.Press());
    // The routine takes one second: at 0.5 the button refuses, at 1.1 it is free again.
    Fingers::Wait(0.5);
    EXPECT_FALSE(button.Press());
    Fingers::Wait(0.6);
    EXPECT_TRUE(button.Press());
    // Breaks off the routine that the last press started, so its end is never reached. The button
    // has to be freed all the same, or it would stay dead.
    owner.StopRoutines();
    EXPECT_TRUE(button.Press());
}

TEST_F(Controls, TabsTellOfTapsButNotOfWhatTheirScreenChoosesSilently) {
    auto& tabs =
        Show<TabGroup>(R"({"template": "kit/Tabs", "children": [{"template": "kit/Tab", "text": "甲"},
        {"template": "kit/Tab", "text": "乙"}, {"template": "kit/Tab", "text": "丙"}]})");
    tabs.NotifySelectedTabChanged += [&](Tab&, int32_t index) { heard += std::to_string(index); };
    // The callback is already attached, so a choice made here would be heard if it were told.
    tabs.InitializeTabGroup(1);
    tabs.SetEnableTab(2, false);
    // Tab 1 is chosen already, tab 2 is switched off, tab 0 is a change, and the second tap on it
    // is none. That leaves a single "0".
    for (const char* tab : {"乙", "丙", "甲", "甲"}) Fingers::Tap(tab);
    EXPECT_EQ(heard, "0");
    EXPECT_TRUE(tabs.GetTab(0)->IsOn() && !tabs.GetTab(1)->IsOn());
}

TEST_F(Controls, TheCursorOfAStripLiesOnItsChosenTabFromTheFirstPictureOn) {
    auto& tabs = Show<TabGroup>(R"({"size": [900, 112], "row": 16, "children": [{"template": "kit/Tabs",
        "grow": 1, "children": [{"template": "kit/Tab", "text": "甲"}, {"template": "kit/Tab", "text": "乙"}]},
        {"name": "Beside", "size": [104, 104]}]})");
    const SceneObject& cursor = Need(tabs.Object().ChildByName("Cursor"));
    const auto covers = [&](int32_t tab) {
        return glm::distance(cursor.WorldPosition(), tabs.GetTab(tab)->Object().WorldPosition()) < 1;
    };
    tabs.InitializeTabGroup(1);
    // One picture has to be enough: the cursor must not be seen sliding to its first place. After
    // a tap it gets 0.3 seconds.
    Loop::Step(0.01);
    EXPECT_TRUE(covers(1));
    Fingers::Tap("甲");
    Fingers::Wait(0.3);
    EXPECT_TRUE(covers(0));
    // The window has become another.
    Need(tabs.Object().Parent()->Get<Rectangle>()).SetSizeDelta({500, 112});
    // When the strip changes its width the cursor has to follow at once, too.
    Loop::Step(0.01);
    EXPECT_TRUE(covers(0));
}

TEST_F(Controls, ARadioGroupTakesATapThatEndsOnAnotherOfItsButtons) {
    auto& group = Show<RadioGroup>(R"({"template": "kit/Choices", "RadioGroup": {"selectedIndexOnStart": 1},
        "children": [{"template": "kit/Choice", "text": "甲"}, {"template": "kit/Choice", "text": "乙"}]})");
    group.OnSelect += [&](RadioButton&, int32_t index) { heard += std::to_string(index); };
    // Chosen from the start, so nothing is told.
    Fingers::Tap("乙");
    // Begins on a button but ends far from it, which selects nothing. Nor does the index 5 of the
    // next line, since there are two buttons.
    Fingers::Drag(Fingers::PlaceOf("甲"), {540, 100});
    group.Select(5);
    EXPECT_EQ(group.SelectedIndex(), 1);
    Fingers::Tap("甲");
    Fingers::Tap("甲");
    EXPECT_EQ(heard, "0");
    EXPECT_TRUE(group.Selected()->IsSelected() && !group.RadioButtons()[1]->IsSelected());
}

TEST_F(Controls, ChildrenOfAnAnimationTakeTurnsByTheirPlace) {
    const auto child = [](const std::string& name, int x, const std::string& more) {
        return R"({"name": ")" + name + R"(", "size": [9, 9], "at": ["MiddleLeft", )" + std::to_string(x) +
               R"(, 0], "CanvasGroup": {}, "UIAnimation": {"states": [{"state": "Show", "tweens": [
               {"property": "Fade", "to": 1, "duration": 0.1}]}])" +
               more + "}}";
    };
    auto& list = Show<UIAnimation>(
        R"({"fill": 0, "UIAnimation": {"states": [{"state": "Show"}], "blocksTouches": true,
            "options": [{"state": "Show", "sortChildrenBy": "PositionX", "childDelay": 0.5}]}, "children": [)" +
        child("C", 30, "") + ',' + child("A", 10, "") + ',' +
        child("B", 20, R"(, "options": [{"state": "Show", "ignoreParent": true}])") + "]}");
    // Lists the children that are fully visible in the order in which they hang below the list, C,
    // A, B, and not in the order in which they appear.
    const auto seen = [&] {
        std::string names;
        for (const SceneObject* each : list.Object().Children())
            if (each->Get<CanvasGroup>()->Alpha() == 1) names += each->Name();
        return names;
    };
    list.Show([&] { heard = "shown"; });
    // The looks fall at 0.4, 0.8 and 1.2 seconds. B ignores its parent and is seen from the first
    // look on; A, at 10, comes before C, at 30, though C is the first child. The end may not be
    // told before the last of them is there.
    for (const char* expected : {"B", "AB", "CAB"}) {
        EXPECT_EQ(heard, "");
        Fingers::Wait(0.4);
        EXPECT_EQ(seen(), expected);
    }
    EXPECT_EQ(heard, "shown");
    // Skipping leaves out the delays: 0.2 seconds would not be enough for the turns.
    list.Play("Show", PlayMode::Skip);
    Fingers::Wait(0.2);
    EXPECT_EQ(seen(), "CAB");
}

TEST_F(Controls, APlayThatIsStoppedStaysOrJumpsAndACallbackMayBeginTheNext) {
    auto& animation = Show<UIAnimation>(R"({"size": [9, 9], "UIAnimation": {"states": [{"state": "Hide",
        "after": "Inactive", "tweens": [{"property": "Position", "relFrom": true, "relTo": true, "to": [100],
        "duration": 1, "ease": "Linear"}]}]}})");
    const auto x = [&] { return animation.Object().LocalPosition().x; };
    animation.Hide([&] { heard += "dropped "; });
    Fingers::Wait(0.5);
    // Stays where it is, about halfway to 100, and the callback is dropped, as the string at the
    // end shows.
    animation.Stop(false);
    Fingers::Wait(1);
    EXPECT_NEAR(x(), 50, 4);

    // Both ends of the movement are relative, so this one leads from 50 to 150. Its callback
    // starts a state that the animation does not have, and even that has to tell its end, although
    // the object is inactive by then.
    animation.Hide([&] { animation.Play("Unknown", PlayMode::Play, 0, [&] { heard += "next"; }); });
    animation.Stop(true);
    EXPECT_NEAR(x(), 150, 4);
    EXPECT_FALSE(animation.Object().IsActive());
    Fingers::Wait(0.1);
    EXPECT_EQ(heard, "next");
}

TEST_F(Controls, AFlickHasToBeFarAndQuickEnough) {
    using enum UIFlickOperation::Direction;
    std::vector<UIFlickOperation::Direction> flicks;
    Show<UIFlickOperation>(R"({"Plate": {}, "UIFlickOperation": {}})").NotifyFlickOperation +=
        [&](UIFlickOperation::Direction direction) { flicks.push_back(direction); };
    // Two pixels more than a centimetre. The third drag, four less, is thus two short of it; the
    // fourth is far enough but takes 0.5 seconds.
    const float far = UIFlickOperation::CentimeterToPixel(1) + 2;
    for (const auto& [way, seconds] : {std::pair(far, 0.1), {-far, 0.1}, {far - 4, 0.1}, {far, 0.5}})
        Fingers::Drag({540, 960}, {540 + way, 960}, seconds);
    // Three entries for four drags: one of the two that fail is told as None, the other not at
    // all.
    EXPECT_EQ(flicks, (std::vector{Right, Left, None}));
}

TEST_F(Controls, AHandleDragsItsPanelWithinItsLimits) {
    const Rectangle& panel = *Show<VerticalRectAdjuster>(R"({"Plate": {}, "height": 400, "at": "UpperCenter",
        "EventTrigger": {}, "VerticalRectAdjuster": {"eventReceiver": "#Panel", "target": "#Panel",
        "minmaxHeight": [200, 900]}, "name": "Panel"})")
                                  .target;
    // The panel hangs from the top and y counts upwards, so 300 down makes 400 into about 700. The
    // next drag would add 1500 and is stopped at 900.
    Fingers::Drag({540, 1600}, {540, 1300});
    EXPECT_NEAR(panel.Height(), 700, 40);
    Fingers::Drag({540, 1600}, {540, 100});
    EXPECT_EQ(panel.Height(), 900);
}

}

}
