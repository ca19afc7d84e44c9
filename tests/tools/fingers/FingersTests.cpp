/*
 * Checks that a tap finds its target by object name, by text or by path, and that it lands where
 * the target is in sight, uncovered and switched on. The fixture lays a caption over a box with a
 * toggle, and the tests watch whether the toggle flips or what the error says.
 */
#include <gmock/gmock.h>

#include "platform/text/PlainText.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/controls/Toggle.h"
#include "tests/platform/ui/CanvasFixture.h"
#include "tools/fingers/Fingers.h"

namespace Platform {

namespace {

using testing::HasSubstr, testing::ThrowsMessage;

struct FingersTest : CanvasTest {
    FingersTest() {
        SceneObject& box = Add<Image>("Box", {100, 100, 300, 100}, &window).Object();
        toggle = box.Add<Toggle>();
        auto& caption = Add<PlainText>("Caption", {0, 0, 300, 100}, &box);
        caption.SetText("音を鳴らす");
        // The caption lies over the box, so it has to let hits through for a tap on its text to
        // reach the toggle beneath.
        caption.SetTakesHits(false);
    }
    // Set up before the constructor's body runs, which hangs the box under it.
    SceneObject& window = Area("Window", {0, 0, 1080, 1920}).Object();
    Toggle* toggle;
};

TEST_F(FingersTest, TapsByNameByTextAndByPath) {
    for (const char* what : {"Box", "音を鳴らす", "鳴らす", "Window/Caption"}) {
        // A tap flips the toggle, so the state just before it is the measure, not a fixed value.
        const bool before = toggle->IsOn();
        Fingers::Tap(what);
        EXPECT_NE(toggle->IsOn(), before) << what;
    }
    EXPECT_FALSE(Fingers::Shows("Dialog/Caption"));
}

TEST_F(FingersTest, OfWhatAListCutsOffOnlyThePartInSightIsTapped) {
    window.Add<Image>();
    // The box reaches from 100 to 200 and the list ends at 130: the middle of the box, at 150, is
    // cut off, and a strip of 30 remains to be tapped.
    Rectangle& list = Area("List", {0, 0, 1080, 130}, &window);
    list.Object().Add<Mask>();
    toggle->Object().SetParent(&list.Object(), Keep::World);
    const bool before = toggle->IsOn();
    Fingers::Tap("Box");
    EXPECT_NE(toggle->IsOn(), before);
    // A list that ends at 90 leaves nothing of the box in sight.
    list.SetInset(Edge::Top, 0, 90);
    EXPECT_THROW(Fingers::Tap("Box"), Error);
}

TEST_F(FingersTest, WhatIsCoveredOrHiddenIsNotTappedAndTheScreenIsTold) {
    Add<Image>("Veil", {0, 0, 1080, 1920});
    EXPECT_THAT([] { Fingers::Tap("Box"); },
                ThrowsMessage<Error>(testing::AllOf(HasSubstr("covered by canvas/Veil"),
                                                    HasSubstr("Caption \"音を鳴らす\"  100,100 300x100"))));
    // The veil still covers the box, yet the message must now speak of its being invisible.
    window.Add<CanvasGroup>()->SetAlpha(0);
    EXPECT_THAT([] { Fingers::Tap("Box"); }, ThrowsMessage<Error>(HasSubstr("not to be seen")));
}

TEST_F(FingersTest, WhatIsOffIsNotTappedByItsName) {
    toggle->SetInteractable(false);
    EXPECT_THAT([] { Fingers::Tap("Box"); }, ThrowsMessage<Error>(HasSubstr("Box is off")));
}

}

}
