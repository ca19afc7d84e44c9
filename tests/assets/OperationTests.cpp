/*
 * Drives single operations by hand and checks their life: references, callbacks, dependencies,
 * groups and routines that wait for them. Work does nothing when it is executed and stays open
 * until a test calls End with a result or an error. The tests can thus look at the state before,
 * during and after completion. Static counters tell how often work was executed and destroyed, and
 * the fixture sets them to zero for each test.
 */
#include "assets/operations/AssetErrors.h"
#include "assets/operations/GroupOperation.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Foundation;

namespace {

// Work that ends when the test says so.
struct Work : AsyncOperationBase<int> {
    void Execute() override { ++executed; }
    void Destroy() override { ++ended; }
    void End(int result) { Complete(result, true); }
    void End(const char* error) { Fail(std::make_exception_ptr(Error(error))); }
    static inline int executed = 0, ended = 0;
};

struct OperationTest : SceneTest {
    OperationTest() { Work::executed = Work::ended = 0; }
    // Some tests leave operations behind, and these must not show up in the counts of the next
    // test.
    ~OperationTest() override { AsyncOperation::ResetForTests(); }

    static AsyncOperationHandle<int> Start(AsyncOperationHandle<> dependency = {}) {
        return AsyncOperation::StartAsync(std::make_unique<Work>(), dependency).Convert<int>();
    }
    static Work& At(const OperationHandle& handle) { return static_cast<Work&>(handle.Operation()); }
};

}

TEST_F(OperationTest, BringsItsResultAndIsGoneWithTheLastReference) {
    // Acquire adds a reference, a plain copy does not. The copy therefore dies with the last real
    // holder, although nobody released it.
    AsyncOperationHandle<int> handle = Start(), other = handle.Acquire(), copy = handle;
    EXPECT_FALSE(handle.IsCompleted());
    EXPECT_EQ(handle.ReferenceCount(), 3);  // two holders, and the work itself
    At(handle).End(7);
    EXPECT_EQ(handle.Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(handle.Result(), 7);

    other.Release();
    EXPECT_FALSE(other.IsValid());
    EXPECT_TRUE(handle.IsValid());
    handle.Release();
    EXPECT_EQ(Work::ended, 1);
    EXPECT_FALSE(copy.IsValid());
    // A dead handle counts as completed, so that nobody waits for it forever, but asking for its
    // status or releasing it again throws.
    EXPECT_TRUE(copy.IsCompleted());
    EXPECT_THROW(copy.Release(), InvalidOperation);
    EXPECT_THROW((void)copy.Status(), InvalidOperation);
    EXPECT_EQ(AsyncOperation::Count(), 0u);
}

TEST_F(OperationTest, TellsTypedCallbacksFirstAndLateOnesInTheNextFrame) {
    std::string told;
    const auto tell = [&](const char* what) { return [&told, what](const auto&) { told += what; }; };
    AsyncOperationHandle<int> handle = Start();
    handle.Completed(tell("a"));
    // A callback added while the others are being told still gets its turn in the same round,
    // after those already waiting.
    handle.Completed([&](AsyncOperationHandle<> h) { h.Completed(tell("during ")); });
    handle.Completed([](AsyncOperationHandle<>) { throw Error("a faulty window"); });
    handle.Completed(tell("b"));
    handle.CompletedT(tell("typed "));
    At(handle).End(1);
    // The typed callback comes first although it was added last, and the one that throws does not
    // keep "b" from being called.
    EXPECT_EQ(told, "typed abduring ");

    told.clear();
    handle.Completed(tell("late"));
    EXPECT_EQ(told, "");
    Step();
    EXPECT_EQ(told, "late");
    // The late callback has given back whatever kept the operation alive for it.
    EXPECT_EQ(handle.ReferenceCount(), 1);
}

TEST_F(OperationTest, ARoutineWaitsForTheResultButNotForWhatIsGone) {
    std::vector<int> got;
    const auto wait = [](std::vector<int>* to, AsyncOperationHandle<int> handle) -> Routine<> {
        to->push_back(co_await handle);
    };
    const AsyncOperationHandle<int> held = Start();
    AsyncOperationHandle<int> lost = Start();
    // This releases the only reference before the routine gets to the result. The routine goes on
    // all the same and receives 0.
    lost.Completed([](AsyncOperationHandle<> h) { h.Release(); });
    Tasks::Start(wait(&got, held));
    Tasks::Start(wait(&got, lost));
    Step(2);
    EXPECT_TRUE(got.empty());
    At(lost).End(3);
    At(held).End(7);
    Step();
    EXPECT_EQ(got, (std::vector<int>{7, 0}));
}

TEST_F(OperationTest, MayLoseItsLastHolderInItsOwnCallback) {
    AsyncOperationHandle<int> handle = Start();
    int later = 0;
    handle.Completed([](AsyncOperationHandle<> h) { h.Release(); });
    // The operation has lost its last holder by the time this is called, so it must not be
    // destroyed until all callbacks are through.
    handle.Completed([&](AsyncOperationHandle<>) { ++later; });
    At(handle).End(1);
    EXPECT_EQ(later, 1);
    EXPECT_EQ(Work::ended, 1);
    EXPECT_FALSE(handle.IsValid());
}

TEST_F(OperationTest, WaitsForWhatItDependsOnAndFailsWithIt) {
    const auto first = Start(), second = Start(first), third = Start(second);
    // Only the first has run; the others wait in a chain. Ending the first starts the second, but
    // when that fails the third fails without ever being executed, so the count stays at 2.
    EXPECT_EQ(Work::executed, 1);
    At(first).End(1);
    EXPECT_EQ(Work::executed, 2);
    At(second).End("no connection");
    EXPECT_EQ(Work::executed, 2);
    EXPECT_EQ(third.Status(), AsyncOperationStatus::Failed);
    const auto* error = ErrorAs<DependencyFailedException>(third.Exception());
    ASSERT_TRUE(error);
    EXPECT_EQ(Describe(error->Inner()), "Error: no connection");
}

TEST_F(OperationTest, AGroupEndsWithItsLastMemberAndReleasesThemOnce) {
    for (const bool fails : {false, true}) {
        const auto a = Start(), b = Start(), c = Start();
        // This member is finished before the group exists and has to count at once, hence a
        // progress of one third.
        At(b).End(2);
        AsyncOperationHandle<> group = AsyncOperation::StartAsync(
            std::make_unique<GroupOperationOf<int>>(GroupMembers::Handles{a, b, c}));
        EXPECT_FLOAT_EQ(group.Progress(), 1 / 3.f);
        if (fails) {
            At(c).End("lost");
        } else {
            At(c).End(3);
        }
        // Even a failed member does not end the group early; it waits for the last one.
        EXPECT_FALSE(group.IsCompleted());
        At(a).End(1);
        EXPECT_EQ(group.Status(), fails ? AsyncOperationStatus::Failed : AsyncOperationStatus::Succeeded);
        // Results stand in the order of the members and not of their ending, with 0 for the one
        // that failed.
        EXPECT_EQ(group.Convert<std::vector<int>>().Result(), (std::vector<int>{1, 2, fails ? 0 : 3}));
        // The handles of a, b and c are not released here: the group has taken over their
        // references and gives them back with its own end.
        group.Release();
        EXPECT_EQ(AsyncOperation::Count(), 0u);
    }
}

TEST_F(OperationTest, CallbacksThatWereRemovedAreNotCalled) {
    struct Listener : Alive {
        void Typed(AsyncOperationHandle<int>) { heard += 't'; }
        void Plain(AsyncOperationHandle<>) { heard += 'p'; }
        std::string heard;
    } stays, leaves;
    AsyncOperationHandle<int> handle = Start();
    for (Listener* listener : {&stays, &leaves}) {
        handle.CompletedT(Bind<&Listener::Typed>(listener));
        handle.Completed(Bind<&Listener::Plain>(listener));
        handle.Destroyed(Bind<&Listener::Plain>(listener));
    }
    // A callback is found again by its object and method, so binding the same pair anew is enough
    // to remove it.
    handle.RemoveCompletedT(Bind<&Listener::Typed>(&leaves));
    handle.RemoveCompleted(Bind<&Listener::Plain>(&leaves));
    handle.RemoveDestroyed(Bind<&Listener::Plain>(&leaves));
    At(handle).End(1);
    handle.Release();
    // One typed and one plain call on completion, and one more plain call when the operation is
    // destroyed.
    EXPECT_EQ(stays.heard, "tpp");
    EXPECT_EQ(leaves.heard, "");
}
