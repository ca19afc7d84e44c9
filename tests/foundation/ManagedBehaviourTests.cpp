/*
 * Checks that registered behaviours get one ManagedUpdate per frame while they are active, and
 * that registering and leaving can be repeated without harm. Workers count their updates, and
 * Step() runs the frames.
 */
#include "foundation/ManagedBehaviour.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Foundation;

namespace {

struct Worker : ManagedBehaviour {
    void ManagedUpdate() override {
        ++updates;
        // Leaves in the middle of the manager's round; the update is counted first, so such a
        // worker ends with 1.
        if (leaves) UnregisterUpdate();
    }
    int updates = 0;
    bool leaves = false;
};

struct ManagedBehaviourTest : SceneTest {
    Worker* Make() {
        Worker* const worker = Create("worker")->Add<Worker>();
        worker->RegisterUpdate();
        return worker;
    }
};

}

TEST_F(ManagedBehaviourTest, UpdatesWhoIsRegisteredAndActive) {
    Worker* const a = Make();
    // A second registration must not lead to a second update: two steps give 2, not 4.
    a->RegisterUpdate();
    Worker* const b = Make();
    Worker* const c = Make();
    b->leaves = true;
    // Disabling pauses a worker without ending its registration, so it is updated again below
    // without registering anew.
    c->SetEnabled(false);
    Step();
    Step();
    EXPECT_EQ(a->updates, 2);
    EXPECT_EQ(b->updates, 1);
    EXPECT_EQ(c->updates, 0);
    c->SetEnabled(true);
    Destroy(&a->Object());
    Step();
    EXPECT_EQ(c->updates, 1);
}

TEST_F(ManagedBehaviourTest, LeavingMakesNoManager) {
    Create("worker")->Add<Worker>()->UnregisterUpdate();
    EXPECT_FALSE(ManagedBehaviourManager::Exists());
}

TEST_F(ManagedBehaviourTest, AFlagSaysWhetherThisCallAdded) {
    Worker* const worker = Create("worker")->Add<Worker>();
    bool first = false, second = false;
    worker->RegisterUpdate(first);
    worker->RegisterUpdate(second);
    EXPECT_TRUE(first && !second);
    // The flag tells whether the matching register call added the worker. With false this call
    // does nothing and the next step still updates it; the call with first then takes it off,
    // which leaves the count at 1.
    worker->UnregisterUpdate(second);
    Step();
    worker->UnregisterUpdate(first);
    Step();
    EXPECT_EQ(worker->updates, 1);
}
