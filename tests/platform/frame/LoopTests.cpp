/*
 * Tests the order of a frame's stages and the work that is handed to the main thread. Small
 * functions registered for the stages add a letter each to the log of the running test, so a whole
 * frame reads as one word. Posted actions and finished work add digits to the same log, which
 * shows where in the frame they ran.
 */
#include <chrono>
#include <gtest/gtest.h>
#include <string>
#include <thread>

#include "platform/core/Error.h"
#include "platform/core/GiveBack.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"

using namespace Platform;

namespace {

// Stage functions are plain pointers without state, so they find the log through this. It is null
// outside these tests, and then nothing is noted.
std::string* s_log = nullptr;

template <char Name>
void Note() {
    if (s_log) *s_log += Name;
}

// Named in another order than they run in.
const Loop::Turn s_turns[] = {
    {Stage::Destruction, &Note<'d'>}, {Stage::EndOfFrame, &Note<'e'>}, {Stage::Links, &Note<'l'>},
    {Stage::Join, &Note<'j'>},        {Stage::Quit, &Note<'q'>},       {Stage::Tasks, &Note<'t'>},
    {Stage::Update, &Note<'u'>},      {Stage::Input, &Note<'i'>},      {Stage::Posted, &Note<'p'>},
};

struct LoopTest : testing::Test {
    LoopTest() {
        Workers::ResetForTests();
        Loop::ResetForTests();
        // Set after the resets, and cleared before them in the destructor, so that a reset cannot
        // write into the log.
        s_log = &log;
    }
    ~LoopTest() override {
        s_log = nullptr;
        Workers::ResetForTests();
        Loop::ResetForTests();
    }
    std::string log;
};

}

TEST_F(LoopTest, AFrameRunsItsStagesAndAnEndOnlyAfterAll) {
    Loop::Step(0.1);
    EXPECT_EQ(log, "iputled");
    PostToMain([] {
        Loop::Quit();
        EXPECT_FALSE(Loop::IsQuitting()) << "the rest of the frame would find no singleton";
    });
    Loop::Step(0.1);
    // The frame that asked to quit still runs to its end; only then do q and j follow.
    EXPECT_EQ(log, "iputlediputledqj");
    EXPECT_TRUE(Loop::IsQuitting());
}

TEST_F(LoopTest, PostedActionsRunInOrderWithThoseThatTheyPost) {
    PostToMain([&] {
        // A frame cannot be started from within a frame.
        EXPECT_THROW(Loop::Step(0.1), InvalidOperation);
        log += '1';
        PostToMain([&] { log += '3'; });
        // The error must neither leave the step nor keep the other actions from running.
        throw InvalidOperation("on purpose");
    });
    // What an action holds may post when it ends.
    PostToMain([&, last = std::make_shared<GiveBack<std::function<void()>>>(
                       [&] { PostToMain([&] { log += '4'; }); })] { log += '2'; });
    Loop::Step(0.1);
    // 3 was posted by the first action and queues behind 2. 4 is posted when the second action is
    // destroyed, and still runs in the same frame.
    EXPECT_EQ(log, "i1234putled");
}

TEST_F(LoopTest, OrderedWorkIsDoneInItsOrderAndHandedOverInALaterFrame) {
    int last = 0;
    for (int i = 1; i <= 3; ++i) {
        // Hands back the value that the job before left: 0, 1, 2. Jobs run in another order would
        // give other digits.
        Workers::InOrder().Run([&last, i] { return std::exchange(last, i); },
                               [&](WorkResult<int> former) { log += std::to_string(former.Value()); });
    }
    EXPECT_EQ(log, "");
    Loop::Step(0.1);
    EXPECT_EQ(log, "i012putled");
}

TEST_F(LoopTest, WorkForSomebodyWhoHasGoneMeanwhileIsNotHandedOver) {
    struct Asker : Alive {
        void Take(WorkResult<int>) { ++*taken; }
        // Points to a counter outside, which can still be read when an asker is gone.
        int* taken;
    };
    int taken = 0;
    auto stays = std::make_unique<Asker>(), goes = std::make_unique<Asker>();
    for (auto* asker : {stays.get(), goes.get()}) {
        asker->taken = &taken;
        Workers::Run([] { return 1; }, Bind<&Asker::Take>(asker));
    }
    // Its work was already given, yet the result must be dropped: one call is counted, not two.
    goes.reset();
    Loop::Step(0.1);
    EXPECT_EQ(taken, 1);
}

TEST_F(LoopTest, WorkGivenBeforeTheLoopRunsLiveIsDoneByItsThreads) {
    bool done = false;
    Workers::Run([] { return std::this_thread::get_id(); },
                 [&](WorkResult<std::thread::id> worker) {
                     done = true;
                     EXPECT_NE(worker.Value(), std::this_thread::get_id());
                 });
    Clock::RunLive();
    // Stepping is what hands the result over. The loop ends as soon as it has come and gives up
    // after 60,000 rounds of at least a millisecond, about a minute.
    for (int i = 0; i < 60'000 && !done; ++i) {
        Loop::Step(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(done);
}
