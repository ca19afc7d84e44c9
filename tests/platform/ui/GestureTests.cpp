/*
 * Feeds made-up fingers and wheel turns to the tap, drag, pinch and flick gestures and compares
 * what they report. Every handler appends a word to one shared string, so a single comparison
 * covers which events came, in what order and with what amounts. The answers are read after the
 * Step that follows an input, and reading empties the log for the next check.
 */
#include "platform/ui/controls/Selectable.h"
#include "platform/ui/touch/Gestures.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class GestureTest : public CanvasTest {
  protected:
    GestureTest() {
        SceneObject& object = *Create("gestures");
        auto& tap = *object.Add<TapGesture>();
        auto& drag = *object.Add<DragGesture>();
        auto& pinch = *object.Add<PinchGesture>();
        auto& flick = *object.Add<FlickGesture>();
        gestures = {&tap, &drag, &pinch, &flick};
        // The handlers touch nothing but the fixture's log, not the local references above, which
        // are gone once the constructor returns.
        tap.Possible.Add([&] { log += "possible "; }).Forever();
        tap.Ended.Add([&] { log += "tap "; }).Forever();
        drag.Began.Add([&] { log += "began "; }).Forever();
        drag.Stepped.Add([&](const glm::vec2& step) { Note("step", step.x); }).Forever();
        drag.Ended.Add([&] { log += "ended "; }).Forever();
        pinch.Scaled.Add([&](float scale) { Note("pinch", scale * 100); }).Forever();
        flick.Flicked.Add([&](const glm::vec2& way) { Note("flick", way.x); }).Forever();
    }
    void Note(const char* what, float number) {
        // Rounded, since a scale such as 1.1 times 100 need not be exactly 110 in a float.
        log += what + std::to_string(int(std::lround(number))) + " ";
    }
    std::string Take() { return std::exchange(log, {}); }

    std::vector<Gesture*> gestures;
    std::string log;
};

TEST_F(GestureTest, ADragMakesOneStepAFrameAndAFlickComesAfterItsEnd) {
    const int64_t finger = Input::Press({500, 900});
    Step(1, 0.02);
    EXPECT_EQ(Take(), "possible ");
    Input::Move(finger, {540, 900});
    Step(1, 0.02);
    EXPECT_EQ(Take(), "began step40 ");
    // Three moves within one frame are told as one step, 552 - 540 = 12. The flick further down
    // reports the whole way from the press instead, 752 - 500 = 252.
    for (const float x : {543, 547, 552}) Input::Move(finger, {x, 900});
    Step(1, 0.02);
    EXPECT_EQ(Take(), "step12 ");
    Step(1, 0.02);
    Input::Move(finger, {752, 900});
    Input::Release(finger);
    Step(1, 0.02);
    EXPECT_EQ(Take(), "step200 ended flick252 ");
}

TEST_F(GestureTest, AFingerThatRestsBeforeItIsLiftedFlicksNothing) {
    const int64_t finger = Input::Press({500, 900});
    Step(1, 0.02);
    Input::Move(finger, {800, 900});
    // Ten still frames, 0.2 s, are enough that lifting the finger ends the drag without a flick.
    Step(10, 0.02);
    Input::Release(finger);
    Step(1, 0.02);
    EXPECT_EQ(Take(), "possible began step300 ended ");
}

TEST_F(GestureTest, TwoFingersPinchAndTheOneLeftOverDragsNothing) {
    const int64_t first = Input::Press({500, 900}), second = Input::Press({600, 900});
    Step(1, 0.02);
    Take();
    // The distance between the fingers grows from 100 to 120, a scale of 1.2.
    Input::Move(second, {620, 900});
    Step(1, 0.02);
    EXPECT_EQ(Take(), "pinch120 ");
    Input::Release(second);
    Step(1, 0.02);
    Input::Move(first, {200, 900});
    Step(1, 0.02);
    Input::Release(first);
    Step(1, 0.02);
    EXPECT_EQ(Take(), "");
    const auto turn = [&] {
        Input::Turn(1, {500, 900});
        Step(1, 0.02);
        return Take();
    };
    EXPECT_EQ(turn(), "pinch110 ");
    // A plain image over the whole screen keeps the wheel from the gestures, while the same image
    // with a Selectable lets it through.
    Image& plate = Add<Image>("plate", {0, 0, 1080, 1920});
    EXPECT_EQ(turn(), "");
    plate.Object().Add<Selectable>();
    EXPECT_EQ(turn(), "pinch110 ");
}

TEST_F(GestureTest, FingersOnACanvasAreNoneOfTheFreeScreens) {
    // The map covers the upper 1000 of 1920. Screen heights count from the bottom, so it spans 920
    // to 1920: 1500 lies on it and 500 below it.
    SceneObject& map = Add<Image>("map", {0, 0, 1080, 1000}).Object();
    const auto tap = [&](float y) {
        Input::Release(Input::Press({500, y}));
        Step(1, 0.02);
        return Take();
    };
    EXPECT_EQ(tap(1500), "");
    EXPECT_EQ(tap(500), "possible tap ");
    // With an element set, the gestures answer on that element and no longer on the free screen.
    for (Gesture* gesture : gestures) gesture->element = &map;
    EXPECT_EQ(tap(1500), "possible tap ");
    EXPECT_EQ(tap(500), "");
}

}

}
