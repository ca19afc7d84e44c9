/*
 * Pins down the order in which objects and components get their hooks, and what Destroy, moves,
 * scene loads, searches and transforms do to a tree. Witness components append to one shared log,
 * and a test compares that log with an exact string after each step it is interested in. Calls
 * such as SetActive run hooks at once, while starts, updates and the end of destroyed objects need
 * a Step. Many tests call Log once just to throw away what the setup has written.
 */
#include "platform/core/GiveBack.h"
#include "platform/core/VectorRules.h"
#include "platform/core/Waits.h"
#include "platform/scene/SceneObject.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

// Shared by the components and by lambdas that have no access to the fixture. The fixture's
// constructor clears it, so nothing leaks from one test into the next.
std::string s_log;

// Writes down which hooks run, with the object's name.
class Witness : public Component {
  public:
    void Note(const char* what) { s_log += Object().Name() + what + " "; }
    void OnCreated() override { Note("+"); }
    void OnEnabled() override { Note("on"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("u"); }
    void OnLateUpdate() override { Note("l"); }
    void OnDisabled() override { Note("off"); }
    void OnDestroyed() override { Note("-"); }
};

// Its created and update hooks write no object name, which sets them apart from those of a plain
// Witness on the same object. The enabled and start hooks are inherited and do write the name.
struct Early : Witness {
    static constexpr int Order = -1;
    void OnCreated() override { s_log += "early "; }
    void OnUpdate() override { s_log += "early "; }
    void OnLateUpdate() override {}
};

struct Late : Component {
    static constexpr int Order = 5;
    void OnUpdate() override { s_log += "late "; }
};

class SceneObjectTest : public SceneTest {
  protected:
    SceneObjectTest() { s_log.clear(); }
    // Empties the log as it hands it out, so an expectation covers just what has happened since
    // the last call.
    std::string Log() { return std::exchange(s_log, {}); }
};

}

TEST_F(SceneObjectTest, HooksFollowASwitchInsideTheCallAndStartComesBeforeTheFirstUpdate) {
    SceneObject* const a = Create("a");
    a->Add<Witness>();
    EXPECT_EQ(Log(), "a+ aon ");
    Step();
    EXPECT_EQ(Log(), "astart au al ");
    a->SetActive(false);
    EXPECT_EQ(Log(), "aoff ");
    Step();
    EXPECT_EQ(Log(), "");
    a->SetActive(true);
    Step();
    // No second start after the switch: a component is started once in its life, however often it
    // is enabled.
    EXPECT_EQ(Log(), "aon au al ");
    a->Get<Witness>()->SetEnabled(false);
    EXPECT_EQ(Log(), "aoff ");
}

TEST_F(SceneObjectTest, DestroyedObjectLeavesAtOnceAndEndsWithTheFrame) {
    SceneObject* const parent = Create("p");
    Ref<SceneObject> child = Create("c", parent);
    Ref<SceneObject> below = Create("b", child.Get());
    child->Add<Witness>();
    below->Add<Witness>();
    Log();
    const int32_t id = child.Id();
    SceneObject* const pointer = child.Get();
    Destroy(child);
    // A second Destroy of the same object changes nothing; the log below holds each of its hooks
    // once.
    Destroy(pointer);
    EXPECT_FALSE(child);
    EXPECT_TRUE(below) << "it can still be moved out";
    EXPECT_EQ(child.Id(), id);
    // A Ref to something that has gone tests false but keeps its id, so it still differs from an
    // empty Ref.
    EXPECT_NE(child, Ref<SceneObject>());
    EXPECT_EQ(parent->ChildCount(), 0);
    // The object has left its parent's list of children but still knows its parent, so its last
    // hooks can ask for it.
    EXPECT_EQ(pointer->Parent(), parent);
    EXPECT_EQ(Find<Witness>(), nullptr);
    EXPECT_THROW(child->Name(), NullReference);
    Step();
    // The whole tree is disabled before the first OnDestroyed runs, and in both rounds the parent
    // comes before what hangs below it.
    EXPECT_EQ(Log(), "coff boff c- b- ");
    EXPECT_FALSE(below);
}

TEST_F(SceneObjectTest, WhatIsMovedOutOfADyingObjectLivesOn) {
    SceneObject* const window = Create("w");
    SceneObject* const dim = Create("d", window);
    dim->Add<Witness>();
    Step();
    Log();
    Destroy(window);
    dim->SetParent(nullptr, Keep::World);
    Step();
    // The move comes before the Step in which the window ends, so dim is neither switched off nor
    // on again and simply takes its turn.
    EXPECT_EQ(Log(), "du dl ");
    EXPECT_EQ(FindByName("d"), dim);
}

TEST_F(SceneObjectTest, WhatIsMadeInADyingTreeBeginsAndEndsButTakesNoTurns) {
    SceneObject* const window = Create("w");
    window->Add<Witness>();
    Step();
    Log();
    Destroy(window);
    // Who goes on after its own end still gets whole things.
    Create("c", window)->Add<Witness>();
    window->Get<Witness>()->SetEnabled(false);
    window->Get<Witness>()->SetEnabled(true);
    // Creating, enabling and disabling still answer within the call, but the searches below pass
    // over the dying tree, and the Step brings no start or update.
    EXPECT_EQ(Log(), "c+ con woff won ");
    EXPECT_EQ(FindByName("c"), nullptr);
    EXPECT_EQ(Find<Witness>(), nullptr);
    Step();
    EXPECT_EQ(Log(), "woff coff w- c- ");
}

TEST_F(SceneObjectTest, WhatLeavesADyingTreeBeforeItsStartIsStartedLater) {
    SceneObject* const window = Create("w");
    SceneObject* const dim = Create("d", window);
    dim->Add<Witness>();
    Log();
    // Moves out after the start hooks of the frame.
    struct Rescuer : Component {
        SceneObject* saved = nullptr;
        void OnDestroyed() override { saved->SetParent(nullptr, Keep::World); }
    };
    Create("r", nullptr)->Add<Rescuer>()->saved = dim;
    // The rescuer is destroyed before the window, so its OnDestroyed runs while dim can still be
    // saved. By then the starts and updates of that frame are over, which is why the first Step
    // logs nothing and dim starts in the second.
    Destroy(Find<Rescuer>());
    Destroy(window);
    Step();
    EXPECT_EQ(Log(), "");
    Step();
    EXPECT_EQ(Log(), "dstart du dl ");
}

TEST_F(SceneObjectTest, AnObjectEndsBeforeWhatItHangsInWhicheverWasDestroyedFirst) {
    struct Row : Witness {
        // Asks the parent for its name in the last hook, which works only while the parent is
        // still there. The row must therefore end first, although the list was destroyed before
        // it.
        void OnDestroyed() override { s_log += Object().Parent()->Name() + "/"; }
    };
    SceneObject* const list = Create("list");
    SceneObject* const row = Create("row", list);
    row->Add<Row>();
    Log();
    Destroy(list);
    Destroy(row);
    Step();
    EXPECT_EQ(Log(), "rowoff list/");
}

TEST_F(SceneObjectTest, ChildrenHiddenWhileTheTreeIsCreatedAreCreatedButNotEnabled) {
    struct Hiding : Witness {
        void OnCreated() override {
            Note("+");
            // Switches its own object off between its creation and its enabling, so no "on" may
            // follow in the log.
            Object().SetActive(false);
        }
    };
    struct Collecting : Witness {
        // The count of 2 is logged ahead of a+ and b+: the parent's hook comes first and already
        // finds children whose own OnCreated hasn't run.
        void OnCreated() override { s_log += std::to_string(Object().GetAllBelow<Hiding>().size()) + " "; }
        void OnEnabled() override {}
    };
    SceneObject* const parent = Create("p");
    parent->SetActive(false);
    parent->Add<Collecting>();
    Create("a", parent)->Add<Hiding>();
    Create("b", parent)->Add<Hiding>();
    EXPECT_EQ(Log(), "");
    parent->SetActive(true);
    EXPECT_EQ(Log(), "2 a+ b+ ");
}

TEST_F(SceneObjectTest, RoutineEndsWithItsObjectNotWithItsComponent) {
    struct Holder : Component {
        Routine<> Hold() {
            const GiveBack back([] { s_log += "back"; });
            co_await Until([] { return false; });
        }
    };
    SceneObject* const object = Create("o");
    auto* const holder = object->Add<Holder>();
    const RoutineHandle running = holder->Start(holder->Hold());
    // Switching off the component leaves its routine running. Only switching off the object ends
    // it, and the GiveBack then runs inside that call.
    holder->SetEnabled(false);
    Step();
    EXPECT_TRUE(running.Running());
    object->SetActive(false);
    EXPECT_FALSE(running.Running());
    EXPECT_EQ(Log(), "back");
    EXPECT_FALSE(holder->Start(holder->Hold()).Running());
}

TEST_F(SceneObjectTest, AHookThatThrowsDoesNotStopTheFrame) {
    struct Broken : Component {
        void OnUpdate() override { throw InvalidOperation("on purpose"); }
    };
    Create("broken")->Add<Broken>();
    Create("a")->Add<Witness>();
    Step();
    EXPECT_EQ(Log(), "a+ aon astart au al ");
}

TEST_F(SceneObjectTest, OrderSortsHooksOfAnObjectAndUpdatesOfAll) {
    Create("a")->Add<Witness>();
    SceneObject* const b = Create("b");
    b->SetActive(false);
    b->Add<Witness>();
    b->Add<Early>();
    Log();
    b->SetActive(true);
    // Early was added last but has the lower order, so its hooks come first. Both components write
    // "bon", since Early inherits that hook.
    EXPECT_EQ(Log(), "early b+ bon bon ");
    Step();
    // Starts are sorted over all objects, not object by object: Early on b has order -1 and starts
    // before the Witness on a, and the Witness on b comes after both.
    EXPECT_EQ(Log(), "bstart astart bstart early au bu al bl ");
}

TEST_F(SceneObjectTest, WhatAnUpdateMakesIsUpdatedFromTheNextFrame) {
    struct Maker : Component {
        void OnUpdate() override {
            s_log += "maker ";
            // Late has order 5 and would come after the maker in the same frame if new components
            // joined in at once. The log shows that it waits for the next frame.
            if (!FindByName("made")) Create("made")->Add<Late>();
        }
    };
    Create("m")->Add<Maker>();
    Step();
    EXPECT_EQ(Log(), "maker ");
    Step();
    EXPECT_EQ(Log(), "maker late ");
}

TEST_F(SceneObjectTest, SingleLoadEndsTheOldSceneBeforeTheNewOneBegins) {
    Scenes::AddBuilt("B", [] {
        SceneObject* const b = Create("b");
        b->Add<Witness>();
        Create("c", b)->Add<Witness>();
        s_log += "made ";
    });
    Create("a")->Add<Witness>();
    SceneObject* const kept = Create("k");
    KeepAcrossScenes(*kept);
    const Subscription unloaded = Scenes::OnUnloaded.Add([](const Scene&) { s_log += "unloaded "; });
    const auto load = LoadScene("B");
    Log();
    EXPECT_FALSE(load->Done());
    Step();
    // The old scene is gone before the builder runs, and b and c are silent until it has returned:
    // their hooks come after "made". The same Step then goes on to start and update them.
    EXPECT_EQ(Log(), "aoff a- unloaded made b+ c+ bon con bstart cstart bu cu bl cl ");
    EXPECT_TRUE(load->Done());
    EXPECT_EQ(ActiveScene(), load->GetScene());
    EXPECT_EQ(FindByName("k"), kept);
    EXPECT_TRUE(LoadScene("nowhere")->Failed());
}

TEST_F(SceneObjectTest, TheLastSceneStaysHoweverOftenItIsUnloaded) {
    Scenes::AddBuilt("B", [] { KeepAcrossScenes(*Create("kept")); });
    LoadScene("B", LoadMode::Add);
    Step();
    EXPECT_TRUE(FindByName("kept")->IsActiveInHierarchy());
    const std::vector<std::shared_ptr<Scene>> both = LoadedScenes();
    ASSERT_EQ(both.size(), 2u);
    // Unloading the first scene twice counts as done both times. The third request would leave no
    // scene at all, so it is done but has failed.
    const auto first = UnloadScene(both[0]), again = UnloadScene(both[0]), last = UnloadScene(both[1]);
    Step();
    EXPECT_TRUE(first->Done() && again->Done() && last->Done());
    EXPECT_FALSE(again->Failed());
    EXPECT_TRUE(last->Failed());
    EXPECT_EQ(ActiveScene(), both[1]);
}

TEST_F(SceneObjectTest, WhatLastHooksLeaveBehindEndsWithTheScene) {
    struct Untidy : Witness {
        // Made while its scene is being unloaded, this object still gets its hooks in full and
        // ends in the same unloading, before the new scene begins.
        void OnDestroyed() override { Create("left")->Add<Witness>(); }
    };
    Create("a")->Add<Untidy>();
    Scenes::AddBuilt("B", [] {});
    Log();
    LoadScene("B");
    Step();
    EXPECT_EQ(Log(), "aoff left+ lefton leftoff left- ");
}

TEST_F(SceneObjectTest, SearchesFindActiveOnesInTheOrderOfTheTree) {
    SceneObject* const first = Create("first");
    SceneObject* const second = Create("same");
    second->Add<Witness>();
    SceneObject* const under = Create("same", first);
    under->Add<Witness>();
    // The object under first was made after the one at the root, yet it is found before it: the
    // search goes down into each object before it goes on to the next sibling.
    EXPECT_EQ(FindByName("same"), under);
    EXPECT_EQ(FindAll<Component>().size(), 2u);
    EXPECT_EQ(Find<Witness>(), under->Get<Witness>());
    under->SetActive(false);
    EXPECT_EQ(Find<Witness>(), second->Get<Witness>());
    EXPECT_EQ(first->GetBelow<Witness>(), nullptr);
    EXPECT_EQ(first->GetBelow<Witness>(Inactive::Include), under->Get<Witness>());
    EXPECT_EQ(under->Get<Witness>()->Object().GetAbove<Witness>(Inactive::Include), under->Get<Witness>());
}

TEST_F(SceneObjectTest, ChangeCountRisesWithEveryMoveOfAnObjectAbove) {
    SceneObject* const top = Create("top");
    SceneObject* const child = Create("child", Create("middle", top));
    TransformWatch watch(child), other(child);
    // A new watch reports a change once, before anything has moved.
    EXPECT_TRUE(watch.Changed());
    EXPECT_FALSE(watch.Changed());
    top->SetLocalPosition({1, 0, 0});
    EXPECT_TRUE(watch.Changed());
    top->SetLocalPosition({2, 0, 0});
    EXPECT_TRUE(watch.Changed());
    EXPECT_FALSE(watch.Changed());
    // Each watch remembers for itself what it has seen, so the calls on the first one haven't used
    // up the change for this one.
    EXPECT_TRUE(other.Changed());
}

TEST_F(SceneObjectTest, WorldPlacesAreRightUnderAMirroredParent) {
    SceneObject* const parent = Create("p");
    // The negative scale mirrors the parent, so its matrix isn't a plain rotation and scale.
    // Taking the child's world rotation straight from such a matrix would give a wrong result.
    parent->SetLocalScale({-2, 2, 2});
    parent->SetLocalEuler({0, 90, 0});
    parent->SetLocalPosition({5, 0, 0});
    SceneObject* const child = Create("c", parent);
    child->SetWorldPosition({1, 2, 3});
    child->SetWorldEuler({10, 20, 30});
    EXPECT_TRUE(Same(child->WorldPosition(), {1, 2, 3}));
    const glm::vec3 euler = child->WorldEuler();
    EXPECT_NEAR(euler.x, 10, 1e-3);
    EXPECT_NEAR(euler.y, 20, 1e-3);
    EXPECT_NEAR(euler.z, 30, 1e-3);
    // The rotation and the matrix agree on where forward is.
    const glm::vec3 forward = Normalize(glm::vec3(child->WorldMatrix()[2]));
    EXPECT_LT(Angle(forward, child->Forward()), 0.1f);

    child->SetParent(nullptr, Keep::World);
    EXPECT_TRUE(Same(child->WorldPosition(), {1, 2, 3}));
    // The child stands at (1, 2, 3), so the target lies in the direction (0, 0, 7), and forward
    // must become (0, 0, 1).
    child->LookAt({1, 2, 10});
    EXPECT_LT(Angle(child->Forward(), {0, 0, 1}), 0.1f);
}

TEST_F(SceneObjectTest, QuittingRunsQuitHooksFirst) {
    struct Quitter : Witness {
        void OnQuit() override { Note("quit"); }
    };
    Create("a")->Add<Quitter>();
    Create("b")->Add<Quitter>();
    Log();
    Loop::Quit();
    // The quit hooks of all objects run before the first one is switched off. After that each
    // object is disabled and destroyed in turn.
    EXPECT_EQ(Log(), "aquit bquit aoff a- boff b- ");
}
