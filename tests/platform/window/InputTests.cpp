/*
 * Feeds fingers and keys into Input and checks what comes out when Loop::Step runs a frame. Loop,
 * Input and System keep their state outside any object, so the fixture resets all three before and
 * after each test. Listen has to be called before the input whose records a test wants to see in
 * Heard.
 */
#include <gtest/gtest.h>
#include <vector>

#include "platform/frame/Loop.h"
#include "platform/system/System.h"
#include "platform/window/Input.h"

using namespace Platform;

namespace {

using Kind = PointerRecord::Kind;

class InputTest : public testing::Test {
  protected:
    InputTest() { Forget(); }
    ~InputTest() override { Forget(); }

    void Listen() {
        _pointers = Input::OnPointers.Add([this](std::span<const PointerRecord> records) {
            // Copies the records, since the tests look at them after the step that delivered them.
            for (const PointerRecord& record : records) Heard.push_back(record);
        });
    }

    std::vector<PointerRecord> Heard;

  private:
    static void Forget() {
        Loop::ResetForTests();
        Input::ResetForTests();
        System::ResetForTests();
    }
    // Stands after Heard and is therefore destroyed before it, so the listener never outlives the
    // list it writes to.
    Subscription _pointers;
};

}

TEST_F(InputTest, OneFingersMovesInAFrameAreOneMove) {
    Listen();
    const int64_t finger = Input::Press({10, 10});
    Loop::Step(0.02);
    // Three moves in one frame come out as one with the last position, 22. The move after the
    // release is dropped, which leaves press, move and release.
    for (const float x : {13, 17, 22}) Input::Move(finger, {x, 10});
    Input::Release(finger);
    Input::Move(finger, {90, 90});
    Loop::Step(0.02);
    ASSERT_EQ(Heard.size(), 3u);
    EXPECT_EQ(Heard[1].What, Kind::Move);
    EXPECT_EQ(Heard[1].Position, glm::vec2(22, 10));
    EXPECT_EQ(Heard[2].What, Kind::Release);
    // A new touch gets a new number, so late news of the old finger cannot be taken for it.
    EXPECT_NE(Input::Press({0, 0}), finger);
}

TEST_F(InputTest, APauseFirstTakesAllFingersAway) {
    Listen();
    Input::Press({10, 10});
    Input::Press({20, 20});
    Loop::Step(0.02);
    Input::SetPaused(true);
    size_t heardBefore = 0;
    // Notes how much had been heard when the pause was announced. Two presses and two cancels make
    // 4; had the cancels come later, it would be 2.
    const Subscription pause = System::OnPause.Add([&](bool) { heardBefore = Heard.size(); });
    Loop::Step(0.02);
    ASSERT_EQ(heardBefore, 4u);
    EXPECT_EQ(Heard[2].What, Kind::Cancel);
    EXPECT_EQ(Heard[3].What, Kind::Cancel);
}

TEST_F(InputTest, KeysHoldForOneFrameAndBelongToTheirTakerAlone) {
    Input::PressKey({.Key = Key::Escape});
    Loop::Step(0.02);
    EXPECT_TRUE(Input::BackPressed());
    Loop::Step(0.02);
    EXPECT_FALSE(Input::BackPressed());

    int taken = 0;
    // With a taker set, the key goes to it and BackPressed stays false in the same frame.
    Input::SetKeyTaker([&](const KeyEvent&) { ++taken; });
    Input::PressKey({.Key = Key::Escape});
    Loop::Step(0.02);
    EXPECT_EQ(taken, 1);
    EXPECT_FALSE(Input::BackPressed());
}
