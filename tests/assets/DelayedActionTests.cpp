/*
 * Steps the frame loop and records in a string which delayed actions have run, so that order,
 * timing, a throwing action and endless repetition can all be checked.
 */
#include <string>

#include "assets/manager/DelayedActionManager.h"
#include "foundation/Reset.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;
using namespace Foundation;

TEST_F(SceneTest, DelayedActionsComeInTheOrderOfTheirTimesAndNeverHoldAFrame) {
    std::string told;
    const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
    DelayedActionManager::AddAction(tell("b"), 2);
    DelayedActionManager::AddAction(tell("a"), 1);
    DelayedActionManager::AddAction([] { throw Error("a faulty one"); }, 2);
    DelayedActionManager::AddAction(tell("c"), 2);
    DelayedActionManager::AddAction([&] { DelayedActionManager::AddAction(tell("at once ")); });
    Step();
    EXPECT_EQ(told, "at once ");
    Step(10);
    EXPECT_EQ(told, "at once a");
    Step(10);
    EXPECT_EQ(told, "at once abc");

    int rounds = 0;
    // The action queues itself again without a delay, so a frame has to stop somewhere: one direct
    // call and 100 rounds in each of two frames make 201.
    std::function<void()> again = [&] { ++rounds, DelayedActionManager::AddAction(again); };
    again();
    Step(2);
    EXPECT_EQ(rounds, 201);
    Foundation::ResetForTests();
}
