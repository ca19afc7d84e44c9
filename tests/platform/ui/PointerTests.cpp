/*
 * Checks which objects hear of a finger, in what order, and which graphics lie under a point.
 * Small components write the object's name and the event into one shared log, and each test
 * presses, moves or lifts fingers, steps a frame and compares the log. Most of it plays on a card
 * inside a list, so that parent and child compete for the same finger. The log and the system
 * state outlive a single test and are therefore cleared before and after each.
 */
#include "platform/system/System.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Sight.h"
#include "platform/ui/controls/Selectable.h"
#include "platform/ui/touch/Pointers.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

// At file level, because the components below write to it without knowing the fixture.
std::string s_log;

void Note(const Component& component, const char* what) { s_log += component.Object().Name() + what + " "; }

class Presses : public Component, public TakesPointerDown, public TakesPointerUp, public TakesPointerClick {
  public:
    void OnPointerDown(PointerEvent&) override { Note(*this, ".Down"); }
    void OnPointerUp(PointerEvent& event) override {
        // Tells a finger lifted over something from a press that was taken away, which arrives
        // with nothing under the finger.
        Note(*this, event.UnderFinger() ? ".Up" : ".UpOverNothing");
    }
    void OnPointerClick(PointerEvent&) override { Note(*this, ".Click"); }
};

class Drags : public Component,
              public TakesPotentialDrag,
              public TakesBeginDrag,
              public TakesDrag,
              public TakesEndDrag {
  public:
    // When false, the drag begins with the first move instead of after the usual distance. It is
    // handed over in OnPotentialDrag, so it has to be set before the press.
    bool threshold = true;
    void OnPotentialDrag(PointerEvent& event) override {
        Note(*this, ".Potential");
        event.UseDragThreshold = threshold;
    }
    void OnBeginDrag(PointerEvent&) override { Note(*this, ".BeginDrag"); }
    void OnDrag(PointerEvent&) override { Note(*this, ".Drag"); }
    void OnEndDrag(PointerEvent&) override { Note(*this, ".EndDrag"); }
};

class Hovers : public Component, public TakesPointerEnter, public TakesPointerExit, public TakesDrop {
  public:
    void OnPointerEnter(PointerEvent&) override { Note(*this, ".Enter"); }
    void OnPointerExit(PointerEvent&) override { Note(*this, ".Exit"); }
    void OnDrop(PointerEvent&) override { Note(*this, ".Drop"); }
};

class PointerTest : public CanvasTest {
  protected:
    PointerTest() { Forget(); }
    ~PointerTest() override { Forget(); }
    static void Forget() {
        System::ResetForTests();
        s_log.clear();
    }

    // A card of 200 x 200 in a list of 400 x 400, from the upper left corner of the screen.
    SceneObject& list = Add<Image>("list", {0, 0, 400, 400}).Object();
    SceneObject& card = Add<Image>("card", {100, 100, 200, 200}, &list).Object();

    // Takes y from the top, as the areas do, and turns it into a screen position, where y counts
    // from the bottom.
    static glm::vec2 At(float x, float y) { return {x, 1920 - y}; }
    std::string Take() { return std::exchange(s_log, {}); }
};

TEST_F(PointerTest, AListTakesTheFingerFromTheButtonThatWasPressed) {
    card.Add<Presses>();
    list.Add<Drags>();
    const int64_t finger = Input::Press(At(200, 200));
    Step();
    EXPECT_EQ(Take(), "card.Down list.Potential ");
    Input::Move(finger, At(210, 200));
    Step();
    EXPECT_EQ(Take(), "") << "0.15 cm are 24 pixels";
    // Now 130 pixels from the press, beyond the threshold of 24. The finger is still over the
    // list, 400 wide, yet the card's Up reports nothing under it: the press has gone to the list,
    // so no click can follow.
    Input::Move(finger, At(330, 200));
    Step();
    EXPECT_EQ(Take(), "list.BeginDrag card.UpOverNothing list.Drag ");
    Input::Move(finger, At(200, 200));
    // The finger is back over the card when it is lifted, and the card still hears nothing of it.
    Input::Release(finger);
    Step();
    EXPECT_EQ(Take(), "list.Drag list.EndDrag ");
}

TEST_F(PointerTest, WhoTakesPressAndDragGetsAllInOrder) {
    card.Add<Presses>();
    card.Add<Drags>()->threshold = false;
    card.Add<Hovers>();
    const int64_t finger = Input::Press(At(200, 200));
    Step();
    EXPECT_EQ(Take(), "card.Enter card.Down card.Potential ");
    // A single pixel is enough without the threshold. The card takes both press and drag, so
    // beginning the drag does not cost it the press, and the click still comes.
    Input::Move(finger, At(201, 200));
    Step();
    EXPECT_EQ(Take(), "card.BeginDrag card.Drag ");
    Input::Release(finger);
    Step();
    EXPECT_EQ(Take(), "card.Up card.Click card.Drop card.EndDrag card.Exit ");
}

TEST_F(PointerTest, ALostFingerClicksNothingAndTheNextOneDoes) {
    card.Add<Presses>();
    card.Add<Drags>();
    Input::Press(At(200, 200));
    Step();
    // Pausing ends the press without a click. No EndDrag is told either, because the drag was
    // announced but had not begun.
    Input::SetPaused(true);
    Step();
    EXPECT_EQ(Take(), "card.Down card.Potential card.UpOverNothing ");
    Input::SetPaused(false);
    Input::Release(Input::Press(At(200, 200)));
    Step();
    EXPECT_EQ(Take(), "card.Down card.Potential card.Up card.Click ");
}

TEST_F(PointerTest, EnterAndExitFollowTheFingerAndWhatMovesBelowIt) {
    list.Add<Hovers>();
    card.Add<Hovers>();
    const int64_t finger = Input::Press(At(50, 50));
    Step();
    // The list hears no Exit when the finger goes on to the card, since the card is its child.
    Input::Move(finger, At(150, 150));
    Step();
    EXPECT_EQ(Take(), "list.Enter card.Enter ");
    card.SetActive(false);
    Step();
    EXPECT_EQ(Take(), "") << "what is hidden hears nothing";
    // The finger has not moved, but the card is below it again and must be entered anew. On
    // leaving, the child hears Exit before its parent.
    card.SetActive(true);
    Step();
    Input::Move(finger, At(800, 800));
    Step();
    EXPECT_EQ(Take(), "card.Enter card.Exit list.Exit ");
}

TEST_F(PointerTest, AReceiverHiddenDuringThePressIsDropped) {
    card.Add<Presses>();
    std::vector<int64_t> ended;
    const Subscription end = Pointers::OnEnded.Add([&](int64_t id) { ended.push_back(id); });
    const int64_t finger = Input::Press(At(200, 200));
    Step();
    card.SetActive(false);
    Step();
    // Shown again before the finger is lifted, so a receiver that was merely skipped while hidden
    // would still get Up and Click here. The end of the finger itself is told all the same.
    card.SetActive(true);
    Input::Release(finger);
    Step();
    EXPECT_EQ(Take(), "card.Down ");
    EXPECT_EQ(ended, std::vector{finger});
}

TEST_F(PointerTest, AllNewFingersAreToldBeforeAnyOfTheirEvents) {
    card.Add<Presses>();
    const Subscription pressed = Pointers::OnPressed.Add(
        [&](std::span<const PointerRecord> fingers) { s_log += std::to_string(fingers.size()) + " "; });
    Input::Press(At(200, 200));
    Input::Press(At(900, 900));
    Step();
    EXPECT_EQ(Take(), "2 card.Down ");
}

TEST_F(PointerTest, HitsAreWhatIsShownTopFirst) {
    const auto names = [&](float x, float y) {
        std::string names;
        for (const Graphic* hit : Hits(At(x, y))) names += hit->Object().Name() + " ";
        return names;
    };
    Image& invisible = Add<Image>("invisible", {0, 0, 1080, 1920});
    // Fully transparent, yet still hit: what counts is whether a graphic takes hits, not whether
    // it can be seen.
    invisible.SetColor({0, 0, 0, 0});
    Canvas& above = *Area("above", {0, 0, 300, 300}).Object().Add<Canvas>();
    above.sortsAlone = true;
    // The canvas sorts on its own, so its image goes below everything at -1 and above everything
    // at 1, whatever its place in the tree.
    above.sortingOrder = -1;
    Add<Image>("low", {0, 0, 300, 300}, &above.Object());
    EXPECT_EQ(names(200, 200), "invisible card list low ");
    above.sortingOrder = 1;
    EXPECT_EQ(names(200, 200), "low invisible card list ");
    above.SetEnabled(false);
    invisible.SetTakesHits(false);
    EXPECT_EQ(names(200, 200), "card list ");

    card.GetBelow<Rectangle>()->SetSize({600, 600});
    // The card now reaches past the 400 of its list. At 450 it is hit alone until the mask on the
    // list cuts it off there.
    EXPECT_EQ(names(450, 200), "card ");
    list.Add<Mask>();
    EXPECT_EQ(names(450, 200), "") << "what is cut away is not hit";
    list.Add<CanvasGroup>()->SetTakesHits(false);
    EXPECT_EQ(names(200, 200), "");
    // Takes the card out of the reach of the group on the list, which had switched off hits for
    // everything below it.
    card.Add<CanvasGroup>()->SetIgnoresGroupsAbove(true);
    EXPECT_EQ(names(200, 200), "card ");
}

TEST_F(PointerTest, AButtonClicksWhereItsGroupsAllowItAndByReturn) {
    PlainButton& button = *card.Add<PlainButton>();
    int clicks = 0;
    const Subscription clicked = button.OnClick.Add([&] { ++clicks; });
    const auto tap = [&] {
        Input::Release(Input::Press(At(200, 200)));
        Step();
        // Hands back the count and resets it, so each tap is judged by itself.
        return std::exchange(clicks, 0);
    };
    EXPECT_EQ(tap(), 1);
    EXPECT_EQ(Selection::Selected(), &card);
    // The tap has left the card selected, and that is how the key finds the button.
    Input::PressKey({.Key = Key::Return});
    Step();
    EXPECT_EQ(std::exchange(clicks, 0), 1);
    CanvasGroup& group = *list.Add<CanvasGroup>();
    group.SetInteractable(false);
    EXPECT_EQ(tap(), 0);
    EXPECT_NE(Sight::Tree().find("off by list"), std::string::npos);
    // The tint is still full after the one frame that tap() stepped and reaches half only after
    // three more.
    EXPECT_EQ(card.Get<Image>()->Tint().a, 1) << "it fades";
    Step(3);
    EXPECT_EQ(card.Get<Image>()->Tint().a, 0.5f);
    group.SetInteractable(true);
    EXPECT_EQ(tap(), 1);
    Input::Release(Input::Press(At(900, 900)));
    Step();
    EXPECT_EQ(Selection::Selected(), nullptr) << "a press elsewhere takes the selection away";
}

}

}
