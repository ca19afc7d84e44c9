/*
 * Drives a machine of three states through frames and compares the hooks that ran with a log in
 * one string. In it "a+" stands for entering a, "au" for its update and "a-" for leaving it, in
 * the order they happened. The fixture links a, b and c in a ring by next and leaves other empty,
 * so a test sets other where it needs a second way. Log empties the string as it reads it, so each
 * check sees only what came since the last.
 */
#include <functional>

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/NoAssets.h"
#include "platform/scene/Template.h"
#include "platform/states/StateMachine.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

std::string s_log;

// Writes down its hooks with the name of its state, and does in them what the test wants.
class Behaviour : public StateBehaviour {
  public:
    StateLink next, other;
    std::function<void(Behaviour&)> enter, update, leave;
    FIELDS(next, other);

    void Go(const StateLink& link) { Follow(link); }
    void GoNow(const StateLink& link) { Follow(link, Now); }

    void OnEnter() override { Run("+", enter); }
    void OnUpdate() override { Run("u", update); }
    void OnLeave() override { Run("-", leave); }

  private:
    void Run(const char* what, const std::function<void(Behaviour&)>& then) {
        // Written before the test's function runs, so that hooks set off inside it come later in
        // the log.
        s_log += Object().Name() + what + " ";
        if (then) then(*this);
    }
};
COMPONENT(Behaviour);

class StateMachineTest : public SceneTest {
  protected:
    StateMachineTest() {
        s_log.clear();
        // Links need all three objects, so they are set here, after the members have been made.
        a.next = &b.Object();
        b.next = &c.Object();
        c.next = &a.Object();
    }
    Behaviour& State(const char* name) { return *Create(name, &machine->Object())->Add<Behaviour>(); }
    std::string Log() { return std::exchange(s_log, {}); }

    // Stands before the states, because State makes them as children of this machine while the
    // members are initialized.
    StateMachine* const machine = Create("machine")->Add<StateMachine>();
    Behaviour &a = State("a"), &b = State("b"), &c = State("c");
};

}

TEST_F(StateMachineTest, StartsInItsFirstStateAndFollowsLinksWithinTheFrame) {
    EXPECT_EQ(machine->States().size(), 3);
    EXPECT_EQ(machine->StartState(), &a.Object());
    EXPECT_EQ(machine->Current(), &a.Object());
    EXPECT_EQ(machine->Current()->Get<Behaviour>(), &a);
    Step();
    // The first frame only enters the state; updates begin with the second.
    EXPECT_EQ(Log(), "a+ ");
    a.update = [&](Behaviour& state) {
        state.Go(state.next);
        // The first link asked for holds, so this one to c is dropped and b is entered. Until the
        // update is over a stays the current state.
        state.Go(state.other);
        EXPECT_EQ(machine->Current(), &a.Object());
    };
    a.other = &c.Object();
    Step();
    EXPECT_EQ(Log(), "au a- b+ ");
    a.Go(a.other);
    Step();
    EXPECT_EQ(Log(), "bu ") << "a is not the current state any more";
    b.Go(b.other);
    Step();
    EXPECT_EQ(Log(), "bu ") << "this link leads nowhere";
}

TEST_F(StateMachineTest, ALinkAskedForBeforeTheStartEntersTheStartStateFirst) {
    machine->startState = &b.Object();
    b.Go(b.next);
    Step();
    // The start state gets both its hooks although it is left in the frame it is entered in.
    EXPECT_EQ(Log(), "b+ b- c+ ");
}

TEST_F(StateMachineTest, NowLeadsOnInsideTheCallAndBeforeWhatWasAsked) {
    Step();
    a.other = &c.Object();
    a.update = [](Behaviour& state) {
        state.Go(state.next);
        state.GoNow(state.other);
        // The mark shows that leaving a and entering c are over when GoNow returns. The link to b
        // asked for before it is forgotten: the next frame only updates c.
        s_log += "| ";
    };
    Step();
    EXPECT_EQ(Log(), "a+ au a- c+ | ");
    Step();
    EXPECT_EQ(Log(), "cu ");
}

TEST_F(StateMachineTest, HooksMayLeadOnButNotForEver) {
    Step();
    b.enter = [](Behaviour& state) { state.Go(state.next); };
    // Has no effect, since b is already being left for c; a is entered in the end by way of c's
    // link.
    b.leave = [](Behaviour& state) { state.GoNow(state.other); };
    b.other = &a.Object();
    c.enter = [](Behaviour& state) { state.GoNow(state.next); };
    a.Go(a.next);
    Step();
    EXPECT_EQ(Log(), "a+ au a- b+ b- c+ c- a+ ");

    // Now every state leads on as it is entered and the ring has no end. A hook writes three
    // characters, so fewer than 1000 may run before the machine gives up for this frame.
    a.enter = b.enter;
    a.Go(a.next);
    Step();
    EXPECT_LT(Log().size(), 3000);
    a.enter = nullptr;
}

TEST_F(StateMachineTest, ALinkAskedForAtTheEndOfTheFrameHoldsInThisFrame) {
    Step();
    Log();
    // The state is a parameter and not a capture: a coroutine keeps its parameters over a wait,
    // but captures belong to the lambda.
    const auto late = [](Behaviour& state) -> Routine<> {
        co_await EndOfFrame();
        state.Go(state.next);
    };
    a.Start(late(a));
    Step();
    EXPECT_EQ(Log(), "au a- b+ ");
}

TEST_F(StateMachineTest, RoutinesOutliveTheirStateAndEndWithTheMachine) {
    int turns = 0;
    const auto count = [](int& turns) -> Routine<> {
        for (;; ++turns) co_await NextFrame();
    };
    a.enter = [&](Behaviour& state) { state.Start(count(turns)); };
    Step();
    a.GoNow(a.next);
    Step(3);
    // One turn for each of the three steps, though a was left before the first of them.
    EXPECT_EQ(turns, 3);
    Log();
    Destroy(&machine->Object());
    Step(2);
    EXPECT_EQ(turns, 3);
    EXPECT_EQ(Log(), "b- ");
}

TEST_F(StateMachineTest, AStateThatIsGoneLeadsNowhere) {
    Step();
    a.Go(a.next);
    Destroy(&a.Object());
    Step(2);
    // Neither is a left nor b entered: the waiting link went with its state.
    EXPECT_EQ(Log(), "a+ ");
}

TEST_F(StateMachineTest, AMachineThatIsOffEndingOrGoneFollowsNoLink) {
    machine->Object().SetActive(false);
    a.GoNow(a.next);
    EXPECT_EQ(Log(), "");

    machine->Object().SetActive(true);
    Step();
    Destroy(machine);
    Step();
    a.GoNow(a.next);
    EXPECT_EQ(Log(), "a+ a- ");

    struct Last : Behaviour {
        // Asks for a link while the whole machine is being destroyed, at which y must not be
        // entered any more.
        void OnDestroyed() override { GoNow(next); }
    };
    SceneObject* const second = &Create("second")->Add<StateMachine>()->Object();
    Last* const last = Create("x", second)->Add<Last>();
    last->next = &Create("y", second)->Add<Behaviour>()->Object();
    Step();
    Destroy(second);
    Step();
    EXPECT_EQ(Log(), "x+ x- ");
}

TEST_F(StateMachineTest, AGraphIsAuthoredAsObjects) {
    NoAssets none;
    // A "#" leads to an object of the same template by its name, also to one further down in the
    // text. The start state is y, though x is the first child.
    auto read = ReadTemplate("graph.json", R"({
        "name": "Graph", "components": [{"type": "StateMachine", "startState": "#y"}],
        "children": [{"name": "x", "components": [{"type": "Behaviour"}]},
                     {"name": "y", "components": [{"type": "Behaviour", "next": "#x"}]}]})",
                             none);
    ASSERT_EQ(read.Error(), "");
    // Keeps the fixture's own machine from writing to the shared log.
    machine->Object().SetActive(false);
    StateMachine* const graph = Instantiate(**read)->Get<StateMachine>();
    Behaviour* const y = graph->Current()->Get<Behaviour>();
    y->Go(y->next);
    Step();
    EXPECT_EQ(Log(), "y+ y- x+ ");
}
