/*
 * Runs small UI graphs built from JSON and checks the order in which their nodes and windows start
 * and end. The Traced components add what happens to them to s_trace, and Graph::Trace waits for
 * rest, hands out the text and empties it, so a comparison covers just the steps since the last
 * call. Screen builds the usual root and drops its opening trace. Further tests cover solo
 * windows, missing windows, the blocker, blurred backgrounds, shared roots and the bare
 * UIBlueprint.
 */
#include "platform/frame/Loop.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "tests/data/LogLines.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/overlays/UIBlurBg.h"
#include "ui/framework/windows/CharacterIdTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "world/effects/RenderEffect.h"

namespace Tovanel::UI {

namespace {

// Static, since the components are created from JSON and have no way to the fixture. Text left by
// an earlier test goes with the first call of Trace.
std::string s_trace;
bool s_windowsAreReady = true;

// Tells "+name" at its start and "-name" at its end.
struct Traced : UIBehaviour, ICharacterIdGet, ICharacterIdSet {
    std::string name;
    UITransitionDestination atStart;
    FIELDS_AFTER(UIBehaviour, name, atStart);

    void OnStart() override {
        s_trace += " +" + name;
        Transition(atStart);
    }
    void OnEnd() override { s_trace += " -" + name; }
    int64_t GetCharacterId() override { return 7; }
    void SetCharacterId(int64_t id) override { s_trace += ' ' + name + '=' + std::to_string(id); }
};

// Gives back ten times what it was given.
struct TracedWindow : ModalWindowViewBase, ICloseTriggerReceiver, ICharacterIdGet, ICharacterIdSet {
    bool closesAtStart = false;
    FIELDS_AFTER(ModalWindowViewBase, closesAtStart);
    int64_t id = 0;

    void OnStart() override {
        s_trace += " +window";
        if (closesAtStart) CloseWindow();
    }
    void OnEnd() override { s_trace += " -window"; }
    bool IsInitialized() const override { return s_windowsAreReady; }
    void OnCloseTriggered() override { CloseWindow(); }
    int64_t GetCharacterId() override { return id * 10; }
    void SetCharacterId(int64_t given) override { id = given; }
};

// Takes the back key for itself, as the field does.
struct TracedGround : UIBehaviour, ICloseTriggerReceiver {
    void OnCloseTriggered() override { s_trace += " ground"; }
};

COMPONENT(Traced);
COMPONENT(TracedWindow);
COMPONENT(TracedGround);

class Graph : public UiTest {
  protected:
    Graph() {
        // A test may leave this false, as the one that closes windows before they are open does.
        s_windowsAreReady = true;
        Author("Window", R"({"UIWindow": {}, "TracedWindow": {}, "children": [{"template": "kit/Window"}]})");
        // The component of Outer sits on the stationary node, so it stays started while the inner
        // window is open. A trace of -window is then the inner one alone.
        Author("Outer", R"({"template": "Window", "TracedWindow": {"node": "Stationary"},
                            "UIWindow": {"doors": [{"loaded": "Window"}]}})");
    }

    // With the nodes Base and Other, and this door.
    UIRoot& Screen(const std::string& door) {
        // The text goes into a JSON array as it is, so door may be empty or hold several doors
        // with commas between them.
        root = Instantiate(Author("Screen", R"({"UIRoot": {"doors": [)" + door + R"(]}, "components": [
            {"type": "Traced", "name": "always", "node": "Stationary"},
            {"type": "Traced", "name": "base"},
            {"type": "Traced", "name": "other", "node": "Other"}]})"))
                   ->Get<UIRoot>();
        // Drops +always and +base, so that a test begins with an empty trace.
        Trace();
        return *root;
    }
    // What has happened since it was last asked, once all is at rest.
    static std::string Trace() {
        Settle();
        return std::exchange(s_trace, "");
    }
    // Needs an open window. Behind a loaded door it is there as soon as ChangeView returns.
    TracedWindow& Window() const { return *root->CurrentSubWindow()->FindUIBehaviour<TracedWindow>(); }

    Ref<UIRoot> root;
};

TEST_F(Graph, NodesStartAndEndInTurnWhileTheStationaryOneStays) {
    Screen("").ChangeView("Other");
    // Touches are blocked from the call itself until the change is done, which Trace waits for.
    EXPECT_TRUE(TouchBlocker::IsBlocking());
    EXPECT_EQ(Trace(), " -base +other");
    EXPECT_THROW(root->ChangeView("Nowhere"), ArgumentError);
    root->Object().SetActive(false);
    EXPECT_EQ(Trace(), " -other -always");
    root->Object().SetActive(true);
    // Hiding the screen forgets the node it stood on: it was on Other and begins again at Base.
    EXPECT_EQ(Trace(), " +always +base");
}

TEST_F(Graph, ANodeMayMoveOnInItsOwnStart) {
    // Since C++17 the object before the call is evaluated ahead of the arguments, so root in the
    // argument is already the one that Screen has just set.
    Screen("").GetUIBehaviour<Traced>(root->Blueprint().GetNodeFromName("Other")->Id)->atStart = "Base";
    root->ChangeView("Other");
    // Other gets its full start and end even though it moves on at once, and Base starts after
    // that.
    EXPECT_EQ(Trace(), " -base +other -other +base");
}

TEST_F(Graph, AnEdgeFromTheStationaryNodeLeavesTheCurrentNodeAsItIs) {
    Screen("").ChangeView("Stationary>Other");
    EXPECT_EQ(Trace(), " -base +other");
    // The started behaviours have changed from base to other, yet the current node is still Base.
    EXPECT_EQ(root->CurrentNode()->Name, "Base");
}

TEST_F(Graph, ADoorLeadsBackToItsOpenerUnlessTheExitIsListed) {
    // Home has to come last. The two cases before it lead back to Other, where the next one
    // expects to begin, while Home leaves the screen on Base.
    const struct {
        const char *exitParam, *trace;
    } cases[] = {{"", " -window +other"}, {"Unlisted", " -window +other"}, {"Home", " -window +base"}};
    Screen(R"({"loaded": "Window", "exits": [{"key": "Home", "to": "Base"}]})").ChangeView("Other");
    Trace();
    for (const auto& [exitParam, trace] : cases) {
        root->ChangeView("Window");
        // The window starts before its opener ends, and on the way back the window ends first.
        EXPECT_EQ(Trace(), " +window -other");
        Window().CloseWindow(exitParam);
        EXPECT_EQ(Trace(), trace) << exitParam;
    }
}

TEST_F(Graph, EdgesHandAnOrderInAndAResultBack) {
    Author("Asks", R"({"template": "Window", "UIWindow": {"exit": "CharacterIdTransition"}})");
    Screen(R"({"loaded": "Asks", "in": "CharacterIdTransition"})").ChangeView("Asks");
    Trace();
    Fingers::Back();
    // Base hands its 7 to the window and gets back 7 * 10. The result arrives before the window
    // ends and before base starts again.
    EXPECT_EQ(Trace(), " base=70 -window +base");
}

TEST_F(Graph, TellsWhatRunsAlongAnEdgeOnceItsDoorHasBroughtIt) {
    Screen(R"({"loaded": "Window"})").ChangeView("Other");
    Trace();
    root->ChangeView("Window");
    // Read before Trace, while the change is still under way.
    const UITransitionBehaviour* const running = root->CurrentTransition();
    Trace();
    const auto along = [&](const char* from, const char* to) {
        const UIBlueprint& graph = root->Blueprint();
        const auto* const edge =
            graph.GetTransition(graph.GetNodeFromName(from)->Id, graph.GetNodeFromName(to)->Id);
        // Need fails if the graph has no such edge. An empty result below therefore means that
        // nothing was brought for the edge, not that the edge is missing.
        return root->GetTransitionBehaviourOf(Need(edge).Id);
    };
    EXPECT_TRUE(running);
    EXPECT_EQ(along("Other", "Window"), running);
    EXPECT_FALSE(along("Base", "Other"));
}

TEST_F(Graph, AWindowStaysUnseenUntilItIsInitialized) {
    s_windowsAreReady = false;
    Screen(R"({"loaded": "Window"})").ChangeView("Window");
    // A full second changes nothing: until the window reports that it is ready it stays unseen and
    // touches stay blocked.
    Fingers::Wait(1);
    EXPECT_FALSE(Fingers::Shows("Head"));
    EXPECT_TRUE(TouchBlocker::IsBlocking());
    s_windowsAreReady = true;
    Settle();
    EXPECT_TRUE(Fingers::Shows("Head"));
}

TEST_F(Graph, AWindowThatClosesBeforeItIsOpenLeavesAWorkingScreen) {
    Author("Hasty", R"({"template": "Window", "TracedWindow": {"closesAtStart": true}})");
    Screen(R"({"loaded": "Window"}, {"loaded": "Hasty"})");
    for (const bool isReady : {true, false}) {
        // Here -1 picks Hasty, which closes itself at its start and is then closed a second time
        // from outside. The others close Window in the same frame, after 0.05 and after 0.25
        // seconds, both with windows that are ready and with windows that are not.
        for (const int frames : {-1, 0, 3, 15}) {
            s_windowsAreReady = isReady;
            root->ChangeView(frames < 0 ? "Hasty" : "Window");
            for (int frame = 0; frame < frames; ++frame) Loop::Step(1.0 / 60);
            Window().CloseWindow();
            // Just the end is compared, since how far the window got before it closed differs from
            // case to case.
            EXPECT_TRUE(Trace().ends_with("+base")) << isReady << frames;
            EXPECT_FALSE(root->CurrentSubWindow());
            EXPECT_FALSE(UIBlocker::Get()->IsShown());
        }
    }
}

TEST_F(Graph, AMissingWindowIsLoggedAndTheScreenStays) {
    const LogLines log;
    Screen(R"({"window": "ui/Nowhere"})").ChangeView("Nowhere");
    // Base has neither ended nor started again, as the failed opening did not leave it.
    EXPECT_EQ(Trace(), "");
    EXPECT_NE(log.Text().find("ui/Nowhere"), std::string::npos);

    // Hides the screen while the second attempt is still running, which must not leave the touch
    // block behind.
    root->ChangeView("Nowhere");
    root->Object().SetActive(false);
    EXPECT_FALSE(TouchBlocker::IsBlocking());
}

TEST_F(Graph, TwoTapsInOneFrameOpenOneWindow) {
    Screen(R"({"loaded": "Window"}, {"loaded": "Outer"})").ChangeView("Window");
    root->ChangeView("Outer");
    // The second call comes while the first change is running and is dropped, so a single window
    // starts.
    EXPECT_EQ(Trace(), " +window -base");
}

TEST_F(Graph, AWindowThatStartsCannotBeLeftBehindByItsOpener) {
    Screen(R"({"loaded": "Window"})");
    // Tries to move on from within the opening. The trace has no +other, and the back key still
    // closes the window as usual.
    root->OnOpenSubWindow += [&](UIParent&) { root->ChangeView("Other"); };
    root->ChangeView("Window");
    EXPECT_EQ(Trace(), " +window -base");
    Fingers::Back();
    EXPECT_EQ(Trace(), " -window +base");
}

TEST_F(Graph, AScreenThatIsHiddenWhileItsWindowGoesBeginsAnewWhenItIsBack) {
    Screen(R"({"loaded": "Window"})").ChangeView("Window");
    Trace();
    root->OnCloseSubWindow += [&](UIParent&) { root->Object().SetActive(false); };
    Fingers::Back();
    // The screen was hidden before Base could start, so +base is missing here and comes with the
    // next showing.
    EXPECT_EQ(Trace(), " -window -always");
    root->Object().SetActive(true);
    EXPECT_EQ(Trace(), " +always +base");
}

TEST_F(Graph, OneDoorMayLeadToTheNext) {
    Screen(R"({"loaded": "Outer", "to": "Window"}, {"loaded": "Window"})").ChangeView("Outer");
    Trace();
    Fingers::Back();
    // Closing Outer opens Window straight away, without a +base between the two, and the blocker
    // stays up throughout the chain.
    EXPECT_EQ(Trace(), " -window +window");
    EXPECT_TRUE(UIBlocker::Get()->IsShown());
    Fingers::Back();
    EXPECT_EQ(Trace(), " -window +base");
}

TEST_F(Graph, TheBlockerItsButtonAndTheBackKeyCloseTheNewestWindow) {
    Screen(R"({"loaded": "Outer"})").ChangeView("Outer");
    Settle();
    // The reference holds through the loop, because each way closes just the inner window.
    UIWindow& outer = *root->CurrentSubWindow();
    const std::function<void()> ways[] = {[] { Fingers::Tap({540, 1800}); }, [] { Fingers::Tap("Close"); },
                                          &Fingers::Back};
    for (const auto& close : ways) {
        outer.ChangeView("Window");
        Trace();
        close();
        EXPECT_EQ(Trace(), " -window");
        // The blocker has moved back under the outer window, which is now the newest.
        EXPECT_EQ(UIBlocker::Get()->Object().Parent(), &outer.Object());
    }
    Fingers::Tap("Close");
    EXPECT_EQ(Trace(), " -window +base");
    Fingers::WaitUntilGone("Close");
}

TEST_F(Graph, TheBackKeyClosesAPopupBeforeAScreenThatHasComeBackBelowIt) {
    Open("ui/menus/CoinUse");
    // Made after the popup, so what decides who gets the key is not which of the two came last.
    Instantiate(Author("Ground", R"({"UIRoot": {}, "TracedGround": {}})"));
    Trace();
    Fingers::Back();
    EXPECT_EQ(Trace(), "");
    EXPECT_TRUE(exit);
    Fingers::Back();
    EXPECT_EQ(Trace(), " ground");
}

// The first pass calls ForceCloseToRoot on the innermost window, the second destroys the root
// below both. Windows, blocker, its button and the touch block must be gone either way.
TEST_F(Graph, AChainOfWindowsThatIsForcedShutOrLosesItsRootLeavesNothingBehind) {
    for (const bool destroysRoot : {false, true}) {
        Screen(R"({"loaded": "Outer"})").ChangeView("Outer");
        Settle();
        root->CurrentSubWindow()->ChangeView("Window");
        Settle();
        if (destroysRoot) {
            Destroy(&root->Object());
        } else {
            root->CurrentSubWindow()->CurrentSubWindow()->ForceCloseToRoot();
        }
        Fingers::Wait(0.3);
        EXPECT_TRUE(FindAll<UIWindow>().empty());
        // Need fails on a missing blocker, so this also tells that the blocker was not destroyed
        // along with the windows.
        EXPECT_FALSE(Need(UIBlocker::Get()).IsShown());
        EXPECT_FALSE(Fingers::Shows("Close") || TouchBlocker::IsBlocking());
    }
}

TEST_F(Graph, WindowsOverTheBlurredFieldLeaveNothingBehind) {
    Camera& field = *Create("Field")->Add<Camera>();
    // The blurred picture is taken of the main camera's view, so the test needs one.
    field.isMain = true;
    Screen(R"({"window": "ui/menus/CoinUse", "blur": true})");
    std::vector<size_t> objects;
    for (int opening = 0; opening < 3; ++opening) {
        root->ChangeView("CoinUse");
        Settle();
        EXPECT_TRUE(Fingers::WaitFor("UIBlurBg").Get<RawImage>()->GetTexture());
        Fingers::Back();
        Settle();
        EXPECT_FALSE(root->BlurBg().Object().IsActive() ||
                     root->BlurBg().Object().Get<RawImage>()->GetTexture());
        objects.push_back(UIManager::Get()->Object().Children(true).size() +
                          root->Object().Children(true).size());
    }
    // Compares the first closing with the third and not with the state before, so objects made
    // once and kept for later are allowed. Growth from one opening to the next is not.
    EXPECT_EQ(objects.front(), objects.back());
}

TEST_F(Graph, ABlurredPictureOfTheFieldIsLetGoEvenIfTheWindowWasResizedMeanwhile) {
    Camera& field = *Create("Field")->Add<Camera>();
    field.isMain = true;
    SceneObject& blur = *Create("Blur");
    auto& effect = *blur.Add<World::LocalBlurEffect>();
    auto& pictures = *blur.Add<UIBlurCapture>();
    const auto before = pictures.Pop(false);
    // Changing the height while the first picture is still out plays the part of a resized window.
    // The next picture has to be a new one, and both are then given back.
    effect.textureHeight = 2;
    const auto after = pictures.Pop(true);
    EXPECT_NE(before, after);
    pictures.Push(before);
    pictures.Push(after);
    field.isMain = false;
    // Without a main camera there is no view to take, and a picture given back earlier must not be
    // handed out instead.
    EXPECT_FALSE(pictures.Pop(false));
}

TEST_F(Graph, AGuestRunsItsOwnGraphOnItsHostsLayer) {
    Author("Guest", R"({"UIRoot": {"doors": [{"loaded": "Window"}]}, "Traced": {"name": "guest"}})");
    SceneObject& host =
        *Instantiate(Author("Host", R"({"UIRoot": {"level": "Telop"}, "Traced": {"name": "host"},
                                                        "children": [{"template": "Guest"}]})"));
    UIRoot& guest = *host.Child(0)->Get<UIRoot>();
    // The guest names no level of its own and takes the order of its host's layer.
    EXPECT_EQ(guest.Canvas().sortingOrder, 150);
    Trace();
    guest.ChangeView("Window");
    // The host is absent from the trace, as the guest's change of view does not touch its graph.
    EXPECT_EQ(Trace(), " +window -guest");
    Fingers::Tap("Close");
    EXPECT_EQ(Trace(), " -window +guest");
}

TEST_F(Graph, ASoloWindowTakesItsOrderAndGivesItsValue) {
    auto& window = *Open("Window", int64_t(5), "CharacterIdTransition").FindUIBehaviour<TracedWindow>();
    // Held as a Ref to see whether the root made for this one window goes with it.
    const Ref<UIRoot> solo = window.GetUIParent().Root();
    window.CloseWindow("Yes", window.GetCharacterId());
    Settle();
    EXPECT_EQ(exit->Param, "Yes");
    // The order 5 came in through the edge, and the window gives back 5 * 10.
    EXPECT_EQ(*exit->Value<int64_t>(), 50);
    EXPECT_FALSE(solo);
}

TEST_F(Graph, AnOrderThatNoEdgeTakesIsReported) {
    // Has to stand before Open, so that the message falls within what it collects.
    const LogLines log;
    Open("Window", int64_t(5));
    EXPECT_NE(log.Text().find("no edge that takes it"), std::string::npos);
}

TEST_F(Graph, AWindowThatCannotBeOpenedEndsTheWaitForIt) {
    // The first is an unknown name, the second a door whose window does not exist. Both must end
    // with an empty Param, so that a caller waiting for the exit goes on.
    Routine<WindowExit> openings[] = {OpenWindow("UnknownUI"), OpenWindow(Door{.window = "ui/Nowhere"})};
    for (Routine<WindowExit>& open : openings) {
        Fingers::WaitUntil([&] { return !open.Step(); }, "an answer");
        EXPECT_EQ(open.Result().Param, "");
        EXPECT_FALSE(TouchBlocker::IsBlocking());
    }
}

TEST_F(Graph, AKeyHasOneRootWhichFollowsTheCamerasOfItsKind) {
    UIManager& manager = *UIManager::Get();
    Routine<UIRoot*> first = manager.CreateUIRootRoutine("SimpleNotification");
    Routine<UIRoot*> second = manager.CreateUIRootRoutine("SimpleNotification");
    // The sum steps both routines at each poll. With && the second would not be stepped until the
    // first was done, and the two would not overlap.
    Fingers::WaitUntil([&] { return !first.Step() + !second.Step() == 2; }, "the root");
    const Ref<UIRoot> made = first.Result();
    EXPECT_EQ(made.Get(), second.Result());

    manager.SwitchToFullScreenCamera();
    EXPECT_EQ(made->Canvas().GetCamera(), manager.CurrentCamera());
    manager.DestroyUIRoot("SimpleNotification");
    // The root was destroyed, so the same key now gives a new object. The Ref still knows the id
    // of the old one.
    EXPECT_NE(MakeRoot("SimpleNotification").InstanceId(), made.Id());
}

TEST(UIBlueprint, NamesStayUniqueAndEdgesFollowThem) {
    UIBlueprint graph;
    graph.AddBaseNodeView();
    const int32_t a = graph.AddViewNode().Id;
    const UIViewNode& b = graph.AddViewNode();
    EXPECT_EQ(b.Name, "New View " + std::to_string(b.Id));

    const UITransition* const edge = graph.AddTransition(a, UIBlueprint::BaseViewNodeId);
    // Adding an edge that exists gives back the same one, and an edge from a node to itself is
    // refused.
    EXPECT_EQ(graph.AddTransition(a, UIBlueprint::BaseViewNodeId), edge);
    EXPECT_FALSE(graph.AddTransition(a, a));
    // The spaces around the name are cut off, and the name of the existing edge changes with that
    // of its node.
    graph.ChangeNodeName(a, "  Edit ");
    EXPECT_EQ(edge->Name, "Edit->Base View");

    graph.RemoveViewNode(UIBlueprint::BaseViewNodeId);
    graph.RemoveViewNode(a);
    EXPECT_EQ(graph.GetViewNodes().size(), 2u);
    EXPECT_EQ(graph.GetTransitions().size(), 1u);
}

}

}
