/*
 * Tests what happens when objects, animations, routines, scenes and pooled copies end while
 * something still refers to them, often from inside one of their own hooks. A test hangs a deed on
 * an Actor or starts a routine, sets off the ending with Destroy, SetActive, a scene load or a
 * release, and then reads strings, counters and Refs. A destroyed object runs its last hooks and
 * is freed during a later Step, so where Step stands between two lines decides what the test
 * shows.
 */
#include <functional>

#include "foundation/tasks/Task.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/InstancePool.h"
#include "platform/scene/Template.h"
#include "platform/states/StateMachine.h"
#include "tests/data/LogLines.h"
#include "tests/platform/scene/SceneFixture.h"

// What happens while things end. Where a test expects little, the sanitizers do.
namespace Platform {

namespace {

using Deed = std::function<void()>;

struct Actor : Component {
    ~Actor() override { Do(inDestructor); }
    void OnEnabled() override {
        ++enabled;
        Do(inEnabled);
    }
    void OnUpdate() override { ++updates; }
    void OnDisabled() override {
        --enabled;
        Do(inDisabled);
    }
    void OnDestroyed() override { Do(inDestroyed); }
    // The deed is taken out before it runs, so a hook that comes again, even from within its own
    // deed, finds nothing to do. The moved-out copy also keeps the captures alive during the call.
    static void Do(Deed& deed) {
        if (deed) std::exchange(deed, {})();
    }

    // The GiveBack reads the member text when the routine's frame is torn down, so the right words
    // reach the log only if that happens before the component is freed. The log is held by
    // reference and must outlive the routine.
    Routine<> Keep(std::string& log) {
        GiveBack note([&] { log += text; });
        co_await Seconds(100);
    }

    Deed inEnabled, inDisabled, inDestroyed, inDestructor;
    int enabled = 0, updates = 0;
    std::string text = "given back while its object is still there";
};

Routine<> Later(Deed deed, std::string& log) {
    co_await NextFrame();
    deed();
    co_await Until([] { return true; });
    log += "went on";
}

using EndingTest = SceneTest;

TEST_F(EndingTest, AnimationsWriteIntoNothingThatHasGone) {
    SceneObject *looping = Create("looping"), *row = Create("row");
    // Five steps are 0.5 s, which is past the 0.2 s of scaling and inside the interval. The 20
    // steps after Destroy are 2 s, enough to bring the next loop's scaling round to an object that
    // has gone.
    MakeSequence().Append(AnimateScale(*looping, {2, 2, 2}, 0.2)).AppendInterval(1).Loops(-1);
    // Only 2.5 of its 5 seconds pass in this test, so it can't be inactive at the end just because
    // it has finished.
    const Animation owned = AnimateScale(*row, {2, 2, 2}, 5).Target(Create("window"));
    Step(5);
    Destroy(looping);
    Destroy(row);
    Step(20);
    EXPECT_FALSE(owned.IsActive());
}

TEST_F(EndingTest, AnAnimationThatCompletesItselfDoesSoOnce) {
    float value = 0;
    int completions = 0;
    Animation animation;
    animation = Animate([&] { return value; }, [&](float v) { value = v; }, 10.f, 1)
                    .OnStep([&](const float& v) {
                        // The end value 10 is above 5 too, so a step made by Complete itself would
                        // ask for completion again. The count must stay at 1 all the same.
                        if (v > 5) animation.Complete();
                    })
                    .OnComplete([&] { ++completions; });
    Step(20);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(completions, 1);
}

TEST_F(EndingTest, AnAnimationThatFailsNamesItsObject) {
    const LogLines log;
    SceneObject& row = Create("row", Create("list"))->Add<Actor>()->Object();
    AnimateScale(row, {2, 2, 2}, 0).OnComplete([] { throw Error("boom"); });
    Step();
    EXPECT_EQ(log.Text(), "list/row: a callback of an animation: Error: boom\n");
}

TEST_F(EndingTest, LoopsShorterThanAFrameAllCall) {
    int calls = 0;
    MakeSequence().AppendInterval(0.03).AppendCallback([&] { ++calls; }).Loops(10);
    Step(20);
    EXPECT_EQ(calls, 10);
}

TEST_F(EndingTest, DestructorsFindNoReferenceIntoTheirTree) {
    SceneObject* const window = Create("window");
    const Ref<SceneObject> first = Create("first", window), own = Create("own", window),
                           last = Create("last", window);
    // Starts as true, so the test also fails if the destructor doesn't run.
    bool found = true;
    own->Add<Actor>()->inDestructor = [&] { found = first || own || last; };
    Destroy(window);
    Step();
    EXPECT_FALSE(found);
}

TEST_F(EndingTest, AMemberRoutineGivesBackBeforeItsObjectIsFreedAndItsAwaiterGoesOn) {
    std::string task, awaited, together, cancelled;
    auto* const actor = Create("actor")->Add<Actor>();
    const std::string text = actor->text;
    Tasks::Start(actor->Keep(task));
    // The actor and the log are parameters, not captures: a coroutine keeps its parameters in its
    // frame, while captures would die with the lambda object at the end of this statement.
    Tasks::Start([](Actor* actor, std::string& log) -> Routine<> {
        co_await actor->Keep(log);
        log += ", then on";
    }(actor, awaited));
    Tasks::Start([](Actor* actor, std::string& log) -> Routine<> {
        co_await All(actor->Keep(log));
        log += ", then on";
    }(actor, together));
    const auto told = Foundation::Task::Start(actor->Keep(cancelled));
    Step();
    CallAfter(0, [=] { Destroy(&actor->Object()); });
    Step(2);
    EXPECT_EQ(task, text);
    EXPECT_EQ(awaited, text + ", then on");
    EXPECT_EQ(together, text + ", then on");
    EXPECT_EQ(cancelled, text);
    EXPECT_TRUE(told.IsCancelled());
}

TEST_F(EndingTest, NothingIsLeftInASceneThatHasEnded) {
    Scenes::AddBuilt("next", [] {});
    std::string order;
    Ref<SceneObject> late;
    SceneObject* const last = Create("last");
    last->Add<Actor>()->inDestroyed = [&] { order += SceneOf(*last) ? "destroyed " : "homeless "; };
    Scenes::OnUnloaded += [&](const Scene&) {
        order += "unloaded";
        late = Create("late");
    };
    Destroy(last);
    LoadScene("next", LoadMode::Single);
    Step();
    Scenes::OnUnloaded.Clear();
    EXPECT_EQ(order, "destroyed unloaded");
    EXPECT_FALSE(late);
}

TEST_F(EndingTest, NeitherWhatIsKeptNorATemplateEndsByMistake) {
    Scenes::AddBuilt("second", [] {});
    LoadScene("second", LoadMode::Add);
    const Ref<SceneObject> kept = Create("kept");
    KeepAcrossScenes(*kept);
    const auto original = MakeTemplate("row");
    Step();
    EXPECT_FALSE(UnloadScene(SceneOf(*kept)));
    Destroy(original.get());
    Step();
    EXPECT_TRUE(kept);
    EXPECT_EQ(Instantiate(*original)->Name(), "row");
}

TEST_F(EndingTest, WhatHangsItselfElsewhereWhileItIsKeptEndsThere) {
    Scenes::AddBuilt("next", [] {});
    SceneObject *const box = Create("box"), *const shelf = Create("shelf");
    const Ref<Actor> actor = Create("toy", box)->Add<Actor>();
    box->SetActive(false);
    // The box is off, so this hook first runs when KeepAcrossScenes takes the toy out of it. In
    // the midst of that move the toy hangs itself under the shelf, and so it ends with the shelf's
    // scene.
    actor->inEnabled = [=] { actor->Object().SetParent(shelf, Keep::Local); };
    KeepAcrossScenes(actor->Object());
    EXPECT_EQ(actor->Object().Parent(), shelf);
    LoadScene("next", LoadMode::Single);
    Step(2);
    EXPECT_FALSE(actor);
}

TEST_F(EndingTest, QuittingInAHookBetweenFramesWaitsForTheNextOne) {
    auto* const actor = Create("actor")->Add<Actor>();
    actor->inDisabled = &Loop::Quit;
    actor->Object().SetActive(false);
    EXPECT_FALSE(Loop::IsQuitting());
    Step();
    EXPECT_TRUE(Loop::IsQuitting());
}

TEST_F(EndingTest, WhatASlotsRoutineStartsThereAsItStopsIsStoppedToo) {
    auto* const actor = Create("actor")->Add<Actor>();
    RoutineSlot slot;
    RoutineHandle stray;
    std::string log;
    slot.Start(*actor, [](Deed deed) -> Routine<> {
        const GiveBack back(deed);
        co_await Seconds(100);
    }([&] { stray = slot.Start(*actor, actor->Keep(log)); }));
    // Stopping the first routine runs its GiveBack, which starts another one in the same slot. The
    // outer start must win, so that the slot is left with one running routine.
    EXPECT_TRUE(slot.Start(*actor, actor->Keep(log)).Running());
    EXPECT_FALSE(stray.Running());
    // Keep writes to the log as it ends, and the log is destroyed before the slot because it was
    // declared later. The routine therefore has to end here.
    slot.Stop();
}

TEST_F(EndingTest, WhatIsMovedOutOfADyingTreeGoesOnUnlessItHasEnded) {
    SceneObject* const window = Create("window");
    auto *rescued = Create("rescued", window)->Add<Actor>(), *ended = Create("ended", window)->Add<Actor>();
    const Ref<Actor> tooLate = ended;
    window->Add<Actor>()->inDestroyed = [=] { rescued->Object().SetParent(nullptr, Keep::Local); };
    ended->inDestroyed = [=] { ended->Object().SetParent(nullptr, Keep::Local); };
    Destroy(window);
    Step(3);
    EXPECT_EQ(rescued->enabled, 1);
    // The rescue comes as the window ends in the first of three frames, so the two updates are
    // those of the second and third.
    EXPECT_EQ(rescued->updates, 2);
    EXPECT_FALSE(tooLate);
}

TEST_F(EndingTest, WhatLeavesATreeThatAnEndingOneHasDestroyedIsStillStarted) {
    struct Starter : Actor {
        void OnStart() override {}
    };
    SceneObject *const window = Create("window"), *const panel = Create("panel", window);
    Starter* rescued = nullptr;
    auto* const first = window->Add<Actor>();
    panel->Add<Actor>()->inDestroyed = [&] { rescued->Object().SetParent(nullptr, Keep::Local); };
    first->inDisabled = [&] {
        rescued = Create("rescued")->Add<Starter>();
        rescued->Object().SetParent(panel, Keep::Local);
        Destroy(panel);
    };
    Destroy(window);
    Step(3);
    // A start comes before the first update, so two updates in three frames show that the start
    // owed to the rescued object was made up for.
    EXPECT_EQ(rescued->updates, 2);
}

TEST_F(EndingTest, RoutinesSideBySideStopWithTheirOwner) {
    std::string log;
    auto* const actor = Create("actor")->Add<Actor>();
    actor->Start([](Deed stop, Deed other, std::string& log) -> Routine<> {
        // The first routine switches the owner off in its deed. After that neither may the second
        // reach its own deed in that frame, nor the first log that it went on.
        co_await All(Later(stop, log), Later(other, log));
    }([=] { actor->Object().SetActive(false); }, [&] { log += "the other"; }, log));
    Step(2);
    EXPECT_EQ(log, "");
}

TEST_F(EndingTest, AWaitWithANameIsTheOneThatIsAsked) {
    struct Door {
        bool open = false;
        bool Ready() const { return open; }
    } door;
    const RoutineHandle waiting = Tasks::Start([](Door& door) -> Routine<> { co_await door; }(door));
    Step();
    door.open = true;
    Step();
    EXPECT_FALSE(waiting.Running());
}

TEST_F(EndingTest, ACopyThatGivesItselfBackIsParkedOnce) {
    auto* const pool = Create("pool")->Add<InstancePool>();
    const auto original = MakeTemplate("row");
    SceneObject* const copy = pool->Acquire(*original);
    copy->Add<Actor>()->inDisabled = [&] { pool->Release(original.get(), copy); };
    pool->Release(original.get(), copy);
    // A copy parked twice would be handed out by both calls, and the pointers would be equal.
    EXPECT_NE(pool->Acquire(*original), pool->Acquire(*original));
}

}

}
