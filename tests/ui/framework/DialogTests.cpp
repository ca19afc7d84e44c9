/*
 * Shows dialogs by event and checks which button id reaches OnClick when they are tapped,
 * dismissed, cut short or cannot be shown. The Dialogs fixture builds a question with two buttons
 * and collects the ids in answers, in the order they arrive. The tests also cover when a new
 * dialog begins to take input, which dialogs survive a change of scene, and how a long text is
 * kept on the screen.
 */
#include "data/events/DialogEvents.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Search.h"
#include "platform/ui/controls/ScrollView.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/DialogController.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

namespace {

using namespace Events;

constexpr int32_t Quit = 806000000, Stay = 800000000, Leave = 800010003;

class Dialogs : public UiTest {
  protected:
    // Leave, the second button, ends up on DialogPrimaryButton. DefaultButton is the answer when
    // the dialog goes without a button being tapped.
    DialogEvent Asking(DisplayPriority priority = {}) {
        return {.DisplayPriority = priority,
                .MasterDialogNotificationId = Quit,
                .MasterButtonIds = {Stay, Leave},
                .DefaultButton = Stay,
                .OnClick = [this](int32_t button) { answers.push_back(button); }};
    }

    std::vector<int32_t> answers;
};

TEST_F(Dialogs, EachOfTwoAnswersWithItsButtonOrTheDefault) {
    DialogEvent::Show(Asking());
    DialogEvent::Show(Asking());
    Fingers::Tap("DialogPrimaryButton");
    Settle();
    // The back key answers with Stay, and so does the tap beside the third dialog.
    Fingers::Back();
    Settle();
    DialogEvent::Show(Asking());
    Settle();
    Fingers::Tap(glm::vec2(540, 100));
    Settle();
    EXPECT_EQ(answers, (std::vector{Leave, Stay, Stay}));
    EXPECT_TRUE(FindAll<UIWindow>().empty());
}

TEST_F(Dialogs, NothingAnswersAQuestionThatWasMeantForWhatLiesBelowIt) {
    Show(
        R"({"children": [{"template": "kit/TextField", "name": "Field", "width": 416, "at": "UpperCenter"}]})");
    const auto& field = Need(Fingers::WaitFor("Field").Get<Utility::InputField>());
    Fingers::Tap("Field");
    Fingers::Type("あい");
    Fingers::Return();
    DialogEvent::Show(Asking());
    // This Return comes while the dialog is still opening and the one after Settle comes just as
    // it has opened. Neither may answer, and the field must have lost its focus. After a further
    // 0.7 seconds Return presses the primary button.
    Fingers::Return();
    Settle();
    Fingers::Return();
    Fingers::Wait(0.7);
    EXPECT_TRUE(answers.empty() && !field.IsFocused());
    Fingers::Return();
    Settle();
    EXPECT_EQ(answers, std::vector{Leave});

    // It has come below a finger that taps on.
    DialogEvent::Show(Asking());
    Settle();
    const glm::vec2 leave = Fingers::PlaceOf("DialogPrimaryButton");
    Fingers::Tap("DialogQuietButton");
    Settle();
    for (const DisplayPriority priority : {DisplayPriority::Contents, DisplayPriority::System}) {
        answers.clear();
        DialogEvent::Show(Asking(priority));
        // Ten taps 0.2 seconds apart go on for about two seconds without an answer. After the last
        // one about 0.6 seconds pass in quiet, and then the same tap counts. So the wait runs from
        // the last tap and not from the opening.
        for (int i = 0; i < 10; ++i) {
            Fingers::Tap(leave);
            Fingers::Wait(0.2);
        }
        EXPECT_TRUE(answers.empty());
        Fingers::Wait(0.4);
        Fingers::Tap(leave);
        Settle();
        EXPECT_EQ(answers, std::vector{Leave});
    }
}

TEST_F(Dialogs, WhatCannotBeShownOrIsCutShortAnswersWithTheDefault) {
    DialogEvent unknown = Asking();
    unknown.MasterDialogNotificationId = -1;
    // The answer is there as soon as Show returns, without a frame having run.
    DialogEvent::Show(unknown);
    EXPECT_EQ(answers.size(), 1u);

    DialogEvent::Show(Asking());
    Settle();
    Find<UIWindow>()->ForceCloseToRoot();

    DialogEvent inQuest = Asking();
    inQuest.AutoCloseWhenQuestEnd = true;
    DialogEvent::Show(inQuest);
    // Posted before the dialog has had a frame to open, and it must still answer once.
    Foundation::EventBus::Post(QuestDialogCloseEvent());
    Settle();
    EXPECT_EQ(answers, (std::vector{Stay, Stay, Stay}));
}

TEST_F(Dialogs, OnlyASystemDialogOutlivesItsSceneAndItTakesTapsAboveATouchBlock) {
    DialogEvent::Show(Asking(DisplayPriority::System));
    DialogEvent::Show(Asking());
    Settle();
    Scenes::AddBuilt("Next", [] {});
    LoadScene("Next");
    // The contents dialog goes with the old scene, which may take some frames. The one left is the
    // system dialog.
    Fingers::WaitUntil([] { return FindAll<UIWindow>().size() == 1; }, "one dialog");

    // The block lasts until the end of the test, so the tap below has to get through while it is
    // held.
    const TouchBlock block;
    Fingers::Tap("DialogPrimaryButton");
    Fingers::WaitUntilGone("DialogPrimaryButton");
    Fingers::Wait(0.5);
    EXPECT_EQ(answers, std::vector{Leave});
    EXPECT_FALSE(UIBlocker::Get()->IsShown());
}

TEST_F(Dialogs, ALongCommentScrollsInsideTheScreen) {
    Finish(DialogController::Get(false)->SetupDfaultDialogRichBody());
    std::string comment;
    // Eighty lines would fit into the panel's 1500 units only if none were taller than 18.75, so
    // the body has to scroll.
    for (int line = 0; line < 80; ++line) comment += "<color=#e4533f>長い</color>文章\n";
    Foundation::EventBus::Post(DialogEvent_CBT{.Title = "規約",
                                               .Comment = comment,
                                               .ButtonInfos = {{1, 1, "OK"}},
                                               .Type = DialogEvent::DialogType::RichText});
    Settle();
    EXPECT_EQ(Fingers::WaitFor("Panel").Get<Rectangle>()->Height(), 1500);
    EXPECT_EQ(Fingers::WaitFor("DialogRichBody").Get<ScrollView>()->movement, ScrollMovement::Elastic);
}

}

}
