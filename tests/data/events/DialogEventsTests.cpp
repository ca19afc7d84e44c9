/*
 * Tests how a dialog sent over the event bus brings its answer back to the routine that waits for
 * it. The tests subscribe in place of a window, keep the event they receive, and press a button
 * through its OnClick. Further tests cover the forms of a dialog and which quest results end a
 * quest.
 */
#include <gtest/gtest.h>

#include "data/events/DialogEvents.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "foundation/Reset.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Tovanel::Events;

namespace {

struct DialogEventTest : Platform::SceneTest {
    ~DialogEventTest() override { Foundation::ResetForTests(); }

    Routine<> Ask() {
        // The answer reaches the test twice: OnClick sets clicked, and the awaited value sets
        // answer.
        answer = co_await DialogEvent::ShowAsync({.MasterDialogNotificationId = 806000000,
                                                  .MasterButtonIds = {1, 2},
                                                  .DefaultButton = 1,
                                                  .OnClick = [this](int32_t button) { clicked = button; }});
    }

    // Stands for the open window: as long as this copy lives, the dialog can still be answered.
    std::optional<DialogEvent> shown;
    int answer = 0, clicked = 0;
};

TEST_F(DialogEventTest, ARoutineWaitsForTheButton) {
    Foundation::EventBus::Subscribe<DialogEvent>([this](DialogEvent& dialog) {
        shown = dialog;
        return true;
    });
    Tasks::Start(Ask());
    Step(3);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->MasterButtonIds, (std::vector{1, 2}));
    EXPECT_EQ(answer, 0);
    // OnClick runs the caller's function at once, but the routine goes on only with the next step.
    shown->OnClick(2);
    EXPECT_EQ(clicked, 2);
    Step();
    EXPECT_EQ(answer, 2);
}

TEST_F(DialogEventTest, ADialogThatNobodyShowsAnyMoreAnswersByItself) {
    Tasks::Start(Ask());
    Step(2);
    // Nobody is subscribed, so the default button 1 is the answer.
    EXPECT_EQ(answer, 1);

    Foundation::EventBus::Subscribe<DialogEvent>([this](DialogEvent& dialog) {
        shown = dialog;
        return true;
    });
    answer = 0;
    Tasks::Start(Ask());
    Step(2);
    EXPECT_EQ(answer, 0);
    // Dropping the last copy is like a window that vanishes without a press. The default button is
    // then reported both to OnClick and to the routine.
    shown.reset();
    Step();
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(clicked, 1);
}

TEST_F(DialogEventTest, FormsDifferInLookAndNumber) {
    Foundation::EventBus::Subscribe<DialogEvent>([this](DialogEvent& dialog) {
        shown = dialog;
        return true;
    });
    DialogEvent::ShowWithDialogId({.MasterDialogNotificationId = 5});
    EXPECT_TRUE(shown->ShowDialogId);
    EXPECT_EQ(shown->Type, DialogEvent::DialogType::Text);
    DialogEvent::ShowRich({.MasterDialogNotificationId = 5});
    EXPECT_FALSE(shown->ShowDialogId);
    EXPECT_EQ(shown->Type, DialogEvent::DialogType::RichText);
}

TEST(QuestCompletedEvent, AQuestEndsWithSuccessOrFailure) {
    using Result = QuestCompletedEvent::QuestResult;
    // Runs over all values of the enum, so a result added later is expected not to end a quest
    // until this test says otherwise.
    for (const Result result : Platform::Values<Result>()) {
        const bool ends = result == Result::Success || result == Result::Failure;
        EXPECT_EQ((QuestCompletedEvent{1, result}.IsQuestEnd()), ends) << Platform::NameOf(result);
    }
}

}
