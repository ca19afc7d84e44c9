/*
 * Plays random walks through a screen with nested windows and dialogs, one walk for each seed.
 * Play alternates bursts of deeds with Rest, which lets the screen settle and compares windows,
 * blocker and started behaviours with the graph. The components are created from JSON and reach
 * the current walk through s_walk, which Play sets first and clears last. The random choices made
 * here are drawn from Dice in that walk, so a seed names a walk that can be played again.
 */
#include <cstdlib>
#include <random>

#include "data/events/DialogEvents.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

// Whatever starts or ends on a screen leads it elsewhere at random, closes its windows or hides it. At rest
// the screen must be whole again. tools/stress runs it long.
namespace Tovanel::UI {

namespace {

// While IsAtRest is set, starts and ends lead to no deeds and windows report that they are
// initialized. Root reads as empty once the screen has been destroyed.
struct Walk {
    explicit Walk(int seed) : Dice(uint32_t(seed)) {}

    std::mt19937 Dice;
    int Depth = 0;  // of deeds that deeds have led to
    bool IsAtRest = false;
    Ref<UIRoot> Root;
};
Walk* s_walk = nullptr;

// Gives 0 to count - 1, so count must not be zero.
int Below(size_t count) { return int(s_walk->Dice() % count); }
bool OneIn(int count) { return Below(size_t(count)) == 0; }

void Act();
// Asks for s_walk first, since a component may still end after the walk is over. Act raises Depth
// before its deed, so deeds nest at most three deep, and a start or end sets one off about once in
// eight times.
void ActSometimes() {
    if (s_walk && !s_walk->IsAtRest && s_walk->Depth < 3 && OneIn(8)) Act();
}

struct Restless : UIBehaviour {
    void OnStart() override { ActSometimes(); }
    void OnEnd() override { ActSometimes(); }
};
COMPONENT(Restless);

// CloseWindow in here is the one inherited from ModalWindowViewBase, not the deed of the same name
// below.
struct RestlessWindow : ModalWindowViewBase, ICloseTriggerReceiver {
    bool closesAtStart = false;
    FIELDS_AFTER(ModalWindowViewBase, closesAtStart);

    void OnStart() override {
        ActSometimes();
        if (closesAtStart) CloseWindow();
    }
    void OnEnd() override { ActSometimes(); }
    // Rolls anew at each question, so during a walk a window may be ready now and not a moment
    // later. At rest it has to be ready, or the screen could not settle.
    bool IsInitialized() const override { return s_walk->IsAtRest || !OneIn(3); }
    void OnCloseTriggered() override { CloseWindow(); }
};
COMPONENT(RestlessWindow);

// The root, or a window above it.
UIParent& AnyRunner() {
    std::vector<UIParent*> runners{s_walk->Root.Get()};
    while (UIWindow* above = runners.back()->CurrentSubWindow()) runners.push_back(above);
    // With two windows above the root, each of the three is drawn one time in three.
    return *runners[size_t(Below(runners.size()))];
}

// Gathers the views that are not stationary and the doors by name. The draw may also fall on the
// node where the runner already stands.
void GoSomewhere() {
    UIParent& runner = AnyRunner();
    std::vector<std::string> names;
    for (const auto& node : runner.Blueprint().GetViewNodes())
        if (!node->Stationary) names.push_back(node->Name);
    for (const auto& door : runner.Blueprint().GetSubWindowNodes()) names.push_back(door->Name);
    runner.ChangeView(UITransitionDestination(names[size_t(Below(names.size()))]));
}

// Does nothing if the draw falls on the root, which is no UIWindow. Half of the closings carry the
// exit Home, which the screen's door to Window lists as leading to Base.
void CloseWindow() {
    if (auto* window = dynamic_cast<UIWindow*>(&AnyRunner()))
        window->Close(OneIn(2) ? std::make_shared<UIWindowExitResult>("Home") : nullptr);
}

void ForceBack() {
    if (OneIn(2)) {
        AnyRunner().ForceCloseToRoot();
    } else {
        AnyRunner().ForceFadeCloseToRoot();
    }
}
void SwitchRoot() { s_walk->Root->Object().SetActive(s_walk->Depth == 0 && !OneIn(3)); }
void DestroyRoot() {
    if (OneIn(3)) Destroy(&s_walk->Root->Object());
}
void ShowDialog() {
    using Events::DisplayPriority;
    Events::DialogEvent::Show(
        {.DisplayPriority = OneIn(2) ? DisplayPriority::System : DisplayPriority::Contents,
         .MasterDialogNotificationId = 1});
}
void PressBack() {
    if (s_walk->Depth == 0) Fingers::Back();
}

// Repeated entries are weights: of eleven, four go somewhere and two close a window.
constexpr void (*Deeds[])() = {GoSomewhere, GoSomewhere, GoSomewhere, GoSomewhere, CloseWindow, CloseWindow,
                               ForceBack,   SwitchRoot,  DestroyRoot, ShowDialog,  PressBack};

void Act() {
    // Destroy does not take effect at once, so a dying root is turned away as well. The deeds left
    // in the burst then do nothing until Rest makes a new screen.
    if (!s_walk->Root || s_walk->Root->Object().IsDying()) return;
    ++s_walk->Depth;
    Deeds[Below(std::size(Deeds))]();
    --s_walk->Depth;
}

class GraphStressTest : public UiTest {
  protected:
    GraphStressTest() {
        Author("Window",
               R"({"UIWindow": {}, "RestlessWindow": {}, "children": [{"template": "kit/Window"}]})");
        Author("Hasty", R"({"template": "Window", "RestlessWindow": {"closesAtStart": true}})");
        Author("Deep", R"({
            "template": "Window", "RestlessWindow": {"node": "Stationary"},
            "UIWindow": {"doors": [{"loaded": "Window"}, {"loaded": "Window", "name": "Plain", "blocker": false}]},
            "components": [{"type": "Restless"}, {"type": "Restless", "node": "Other"}]})");
        // Kept as a template, from which Rest makes a new screen whenever the last one was
        // destroyed. Its doors cover a listed exit, a window that closes at its start, a window
        // that leads on to the next and a blurred background.
        _screen = &Author("Screen", R"({
            "UIRoot": {"doors": [
                {"loaded": "Window", "exits": [{"key": "Home", "to": "Base"}]}, {"loaded": "Hasty"},
                {"loaded": "Deep", "to": "Window"}, {"window": "ui/menus/CoinUse", "blur": true}
            ]},
            "components": [
                {"type": "Restless", "node": "Stationary"}, {"type": "Restless"}, {"type": "Restless", "node": "Other"}
            ]})");
    }

    void Play(int seed) {
        // Puts the seed into each failure message, so that the walk can be played again.
        SCOPED_TRACE("Seed " + std::to_string(seed));
        Walk walk(seed);
        s_walk = &walk;
        for (int rests = 0; rests < 6 && !HasFailure(); ++rests) {
            Rest();
            walk.IsAtRest = false;
            for (int deeds = 0; deeds < 8; ++deeds) {
                Act();
                // Three times in four this runs 0 to 4 frames, otherwise 0 to 24, which is up to
                // 0.4 seconds. With 0 the next deed falls into the same frame.
                for (int frames = Below(OneIn(4) ? 25 : 5); frames > 0; --frames) Loop::Step(1.0 / 60);
            }
        }
        Rest();
        // IsAtRest is still set from the last Rest, so these closings set off no deeds. The limit
        // of 30 ends the loop if a window will not go.
        for (int presses = 0; presses < 30 && !FindAll<UIWindow>().empty(); ++presses) {
            Fingers::Back();
            Fingers::Wait(0.3);
            Settle();
        }
        EXPECT_TRUE(FindAll<UIWindow>().empty()) << "The back key doesn't close all windows";
        EXPECT_FALSE(UIBlocker::Get()->IsShown());
        // The frame after Destroy lets the components end while s_walk still points to the walk.
        // The pointer must be cleared before walk goes out of scope.
        Destroy(&walk.Root->Object());
        Loop::Step(1.0 / 60);
        s_walk = nullptr;
    }

  private:
    const SceneObject* _screen;

    void Rest() {
        s_walk->IsAtRest = true;
        // Carries out a pending Destroy, so that Root reads as empty below and a new screen is
        // made.
        Loop::Step(1.0 / 60);
        if (!s_walk->Root) s_walk->Root = Instantiate(*_screen)->Get<UIRoot>();
        // A deed may have left the screen hidden.
        s_walk->Root->Object().SetActive(true);
        Settle();
        Fingers::Wait(0.5);
        Settle();

        size_t windows = 0;
        bool usesBlocker = false;
        for (UIParent* runner = s_walk->Root.Get(); runner; runner = runner->CurrentSubWindow()) {
            CheckNode(*runner);
            // The topmost runner has no window above it to count.
            if (!runner->CurrentSubWindow()) continue;
            ++windows;
            EXPECT_TRUE(runner->CurrentSubWindow()->Canvas().IsEnabled());
            usesBlocker |= runner->CurrentSubWindowNode()->Door.useBlocker;
        }
        size_t dialogs = 0;
        // A dialog's window has a root other than the screen's. With root, Deep, Window and one
        // dialog the total is 2 + 1, and one more would be a window that dropped out of the chain
        // but still exists.
        for (const UIWindow* window : FindAll<UIWindow>()) dialogs += window->Root() != s_walk->Root.Get();
        EXPECT_EQ(FindAll<UIWindow>().size(), windows + dialogs) << "A window has stayed";
        EXPECT_EQ(UIBlocker::Get()->IsShown(), usesBlocker || dialogs > 0);
        if (dialogs == 0) EXPECT_EQ(Fingers::Shows("ExitButtonHolder/Close"), usesBlocker);
    }

    // It stands on a node whose behaviours alone are started, and which has a window if it is a door.
    static void CheckNode(const UIParent& runner) {
        const UINode* const node = runner.CurrentNode();
        ASSERT_TRUE(node && node->Id != UIBlueprint::ExitNodeId);
        EXPECT_EQ(runner.Blueprint().GetSubWindowNodeFromId(node->Id) != nullptr,
                  runner.CurrentSubWindow() != nullptr);
        for (const UIBehaviour* behaviour :
             runner.GetBehaviours<UIBehaviour>(UIParent::NodeIdAsNoConditions, true)) {
            const UINode& own = *runner.Blueprint().GetNodeFromId(behaviour->ViewId());
            // Compares addresses, so own has to be a reference into the blueprint and not a copy.
            EXPECT_EQ(behaviour->IsEnable(), &own == node || own.IsStationary()) << own.Name;
        }
    }
};

TEST_F(GraphStressTest, AFewSeeds) {
    for (int seed = 1; seed <= 10; ++seed) Play(seed);
}

// Both variables must be set, and the last seed is played too, so equal values play a single seed.
// The seed is printed beforehand, which names it even if the walk crashes or hangs.
TEST_F(GraphStressTest, DISABLED_TheSeedsThatAreAskedFor) {
    const int last = std::atoi(&Need(std::getenv("DRAVIK_LAST_SEED")));
    for (int seed = std::atoi(&Need(std::getenv("DRAVIK_SEED"))); seed <= last; ++seed) {
        std::fprintf(stderr, "Playing seed %d\n", seed);
        Play(seed);
    }
}

}

}
