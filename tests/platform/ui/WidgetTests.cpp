/*
 * Drives toggles, sliders and event triggers with simulated fingers and compares what their
 * listeners heard. WidgetTest turns positions from the upper left into input positions and runs a
 * step after each touch, as widgets react only then. The expected lists hold the order and number
 * of reports as well as the final values, so a repeated or swapped report fails too.
 */
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/touch/EventTrigger.h"
#include "platform/ui/touch/Pointers.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class WidgetTest : public CanvasTest {
  protected:
    int64_t Press(float x, float y) {
        // Input counts y from the bottom of the 1920 high canvas: 50 from the top becomes 1870.
        const int64_t finger = Input::Press({x, 1920 - y});
        Step();
        return finger;
    }
    void Tap(float x, float y) {
        // Press has already run a step, so finger down and finger up fall into different frames.
        Input::Release(Press(x, y));
        Step();
    }
};

TEST_F(WidgetTest, AToggleReportsRealChangesOnly) {
    Toggle& toggle = *Add<Image>("toggle", {0, 0, 100, 100}).Object().Add<Toggle>();
    std::vector<bool> heard;
    const Subscription changed = toggle.Changed.Add([&](bool on) { heard.push_back(on); });
    // This changes nothing and is not heard. Of the two calls with true only the first is, the
    // silent one is not, and the tap then turns the toggle on for the second entry.
    toggle.Set(false);
    toggle.Set(true);
    toggle.Set(true);
    toggle.SetSilently(false);
    Tap(50, 50);
    EXPECT_TRUE(toggle.IsOn());
    EXPECT_EQ(heard, (std::vector{true, true}));
}

TEST_F(WidgetTest, OfAGroupAtMostOneIsOn) {
    ToggleGroup& group = *canvas->Object().Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    std::string heard;
    for (int i = 0; i < 3; ++i) {
        toggles.push_back(Add<Image>("toggle", {float(i) * 100, 0, 100, 100}).Object().Add<Toggle>());
        toggles[size_t(i)]->SetGroup(&group);
        // i is captured by value because the loop goes on changing it, while heard is shared by
        // all three listeners.
        toggles[size_t(i)]
            ->Changed.Add([&, i](bool on) { heard += std::to_string(i) + (on ? "+" : "-"); })
            .Forever();
    }
    toggles[1]->Set(true);
    Tap(250, 50);
    // x = 250 is on the third toggle. The one that was on reports that it is off before the new
    // one reports that it is on.
    EXPECT_EQ(heard, "1+1-2+");
    Tap(250, 50);
    EXPECT_TRUE(toggles[2]->IsOn()) << "a tap leaves one on";
    group.allowNone = true;
    Tap(250, 50);
    EXPECT_FALSE(toggles[2]->IsOn());
}

TEST_F(WidgetTest, ASliderFollowsFromTheFirstPixelInsideItsRange) {
    Slider& slider = *Add<Image>("slider", {100, 0, 400, 40}).Object().Add<Slider>();
    std::vector<float> heard;
    const Subscription changed = slider.Changed.Add([&](float value) { heard.push_back(value); });
    slider.SetRange(0, 4);
    const int64_t finger = Press(300, 20);
    // The slider spans x from 100 to 500, so 300 gives (300 - 100) / 400 * 4 = 2, and 301 below
    // gives 2.01.
    EXPECT_FLOAT_EQ(slider.Value(), 2);
    Input::Move(finger, {301, 1900});
    Step();
    EXPECT_FLOAT_EQ(slider.Value(), 2.01f);
    slider.SetWholeNumbers(true);
    Input::Move(finger, {900, 1900});
    Step();
    EXPECT_EQ(slider.Value(), 4);
    slider.SetRange(0, 3);
    slider.Set(7);
    // Whole numbers turn 2.01 into 2, the finger beyond the end gives 4, and the smaller range
    // cuts that to 3. Set(7) is held at 3 as well, which is no change and adds no entry.
    EXPECT_EQ(heard, (std::vector<float>{2, 2.01f, 2, 4, 3}));
}

TEST_F(WidgetTest, ATriggerHandsOutEvents) {
    EventTrigger& trigger = *Add<Image>("card", {0, 0, 100, 100}).Object().Add<EventTrigger>();
    int clicks = 0;
    Subscription click = trigger.On(PointerEventKind::Click).Add([&](PointerEvent&) { ++clicks; });
    Tap(50, 50);
    // Ended by hand while the trigger lives on, so the second tap finds no listener.
    click.End();
    Tap(50, 50);
    EXPECT_EQ(clicks, 1);
}

}

}
