/*
 * Drives the guide's speech balloon through its mediator and checks in which order words are
 * shown, mentions finish and the balloon hides. The fixture stands in for the mediator service,
 * and the view's events write a short log that the tests compare. Mentions that go on by tap, by
 * time or by either are told one after another, with the back key, a full-screen menu and a hide
 * request coming between.
 */
#include "features/story/MentionView.h"
#include "foundation/ServiceRegistry.h"
#include "tests/ui/cards/CardTest.h"
#include "ui/framework/BackKey.h"
#include "world/mediators/menus/MentionViewMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Types::MentionStepKind;

class Navigator : public CardTest, public Alive, public World::IMediators {
  protected:
    // The service is registered before the view is made, so that the view finds this mediator when
    // it looks for one.
    Navigator() {
        Foundation::ServiceRegistry::RegisterService<World::IMediators>(this);
        SceneObject& guest = Make("ui/menus/Mention", &Show(R"({"fill": 0})"));
        Wait(0.2);
        MentionView& view = Need(guest.GetBelow<MentionView>(Inactive::Include));
        // Logs one byte for each word, so words have to begin with an ASCII letter. "ab1." reads:
        // word a, word b, mention 1 finished, balloon hidden.
        view.OnShowWord += [this](const MentionView::MentionWord& word) { told += word.Text.substr(0, 1); };
        view.OnShowFinished += [this](int32_t id) { told += std::to_string(id); };
        mediator.NotifyMentionHidden = [this] { told += '.'; };
    }
    // Whatever type is asked for, the one mediator here is given.
    World::Mediator* FindPublished(const std::type_info&) override { return &mediator; }

    void Say(int32_t id, Types::MentionStepKind step, std::vector<std::string> texts) {
        MentionView::Mention mention{.ID = id, .StepKind = step};
        for (std::string& text : texts)
            mention.Words.push_back({.Text = std::move(text), .IconId = 1, .SoundEffectId = 1});
        mediator.NotifyShowMention.Raise(mention);
    }
    // Compares the whole log since the start of the test, so an extra or misplaced event makes the
    // wait fail.
    void Hears(const std::string& all) {
        WaitUntil([&] { return told == all; }, all);
    }

    World::MentionViewMediator mediator;
    std::string told;
};

TEST_F(Navigator, AWordWaitsForATapOrForItsTime) {
    const std::string longWord(40, 'a');
    Say(1, MentionStepKind::Tap, {longWord, "b"});
    Hears("a");
    // A tap just after the word has begun is passed over; the later one completes the 40 letters
    // at once.
    Tap("TextBalloon");
    Wait(0.6);
    EXPECT_FALSE(Shows(longWord)) << "who tapped something else would miss what is said";
    Tap("TextBalloon");
    WaitFor(longWord, 0.3);
    Wait(3);
    EXPECT_EQ(told, "a");
    Tap("TextBalloon");
    WaitFor("b");
    Tap("TextBalloon");
    Hears("ab1.");

    Say(2, MentionStepKind::Wait, {"c"});
    WaitFor("c");
    // This kind goes on by time only, so the tap changes nothing.
    Tap("TextBalloon");
    Wait(1);
    EXPECT_EQ(told, "ab1.c");
    Hears("ab1.c2.");
    EXPECT_FALSE(Shows("TextBalloon"));
}

TEST_F(Navigator, IsHurriedByTheBackKeyWhichIsThenTaken) {
    EXPECT_FALSE(IsBackKeyTaken());
    const std::string longWord(40, 'a');
    Say(1, MentionStepKind::Tap, {longWord, "b"});
    Hears("a");
    // The check is itself a press of the key. The first completes the long word, the second brings
    // "b" and the third ends the mention, so none of them can be left out.
    EXPECT_TRUE(IsBackKeyTaken());
    WaitFor(longWord, 0.3);
    EXPECT_TRUE(IsBackKeyTaken());
    WaitFor("b");
    EXPECT_TRUE(IsBackKeyTaken());
    Hears("ab1.");
    EXPECT_FALSE(IsBackKeyTaken()) << "there is nothing to be seen";
}

TEST_F(Navigator, IsUnseenBelowAMenuAndGoesOnWhenItHasClosed) {
    Say(1, MentionStepKind::Wait, {"a", "b"});
    Hears("a");
    UIManager::Get()->SwitchToFullScreenCamera();
    // Far longer than a word's own time, yet "b" must not be told while the menu covers the
    // balloon.
    Wait(10);
    EXPECT_EQ(told, "a");
    EXPECT_FALSE(Shows("TextBalloon"));
    UIManager::Get()->SwitchToFieldCamera();
    Wait(0.5);
    EXPECT_TRUE(Shows("a"));
    Hears("ab1.");
}

TEST_F(Navigator, ANewOneCutsTheRunningOneShortAndHidingDropsThoseThatWait) {
    Say(1, MentionStepKind::TapOrWait, {"a", "b"});
    Hears("a");
    Say(2, MentionStepKind::TapOrWait, {"c", "d"});
    Say(3, MentionStepKind::TapOrWait, {"e"});
    // The 1 without a "b" before it shows the first mention cut short. Hiding then finishes 2, and
    // "e" is never told.
    Hears("a1c");
    mediator.NotifyHideMention.Raise();
    Hears("a1c2.");
}

}

}
