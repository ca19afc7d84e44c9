/*
 * Runs the field's side of every change between field and menus. Starting it hides the header,
 * moves the footer to its field place and tells the controller that the field is current; ending
 * it takes the footer's offset back and tells the controller that a content takes over. A quest id
 * is kept here before the board opens, and the board can read it through MasterQuestId. The two
 * fade steps belong together: the first puts up the picture of the content that was left, the
 * second dissolves and removes it.
 */
#include "features/menus/contents/FieldView.h"

#include <malloc.h>

#include "app/session/SkitStatus.h"
#include "data/events/DialogEvents.h"
#include "features/menus/contents/ContentsUIController.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/contents/ThumbnailCache.h"
#include "foundation/numbers/ColorExtensions.h"
#include "platform/core/Waits.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "ui/framework/BackKey.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/FadeView.h"

namespace Tovanel::UI {

COMPONENT(FieldView);

namespace {

constexpr float QuestMapFadeSeconds = 0.25f;

}

ContentsUIController& FieldView::Controller() const { return Need(FindUIBehaviour<ContentsUIController>()); }

void FieldView::OnStart() {
    HideHeader();
    ShowFooter();
    if (FooterView* footer = Footer()) {
        footer->SetOverField(true);
        footer->HideExitButton();
    }
    Controller().OnTransitionToFieldView();
}

void FieldView::OnEnd() {
    // With its root it ends for no content.
    if (!Object().IsActiveInHierarchy() || Object().IsDying()) return;
    if (FooterView* footer = Footer()) footer->SetOverField(false);
    Controller().OnTransitionToContent();
}

void FieldView::OpenByMenuType(UI::MenuType menuType) {
    if (menuType == UI::MenuType::Shop) Transition(_toShop);
    if (menuType == UI::MenuType::Gacha) Transition(_toGacha);
}

// The id is stored before the first wait, so MasterQuestId already answers with it once the
// transition starts. Zero counts as a quest and takes the way with the fade; a negative id opens
// the plain board with a sound and no fade.
Routine<> FieldView::TransitionToQuestBoard(int32_t masterQuestId) {
    _masterQuestId = masterQuestId;
    if (masterQuestId >= 0) {
        co_await UIManagerUtility::DoFadeOut(QuestMapFadeSeconds);
        // Another content has got in first, and knows of no fade.
        if (!IsEnable() || HasTransitionProcess())
            co_return co_await UIManagerUtility::DoFadeIn(QuestMapFadeSeconds);
    } else {
        PlayUISound("OpenQuestBoardMenu");
    }
    Transition(_toQuestBoard);
    Controller().OnOpenContentsMenu(UI::MenuType::QuestBoard);
}

// Only the way with a quest id has faded the screen out, so with -1 there is no fade to undo.
void FieldView::OnSubWindowFailed() {
    Controller().OnTransitionToFieldView();
    // The map would have brought the picture back.
    if (_masterQuestId >= 0) Start(UIManagerUtility::DoFadeIn(QuestMapFadeSeconds));
}

void FieldView::OnClickBackButton() {
    if (!IsEnable() || App::SkitStatus::IsPlaying() || IsBackKeyTaken()) return;
    if (Controller().EnbaledAppQuitDialog()) Start(OfferToQuit());
}

Routine<> FieldView::OfferToQuit() {
    // The controller is asked again after the dialog, since the state may have changed while the
    // player was deciding. A refusal ends the test before that.
    if (co_await Events::AskWhetherToQuit() && Controller().EnbaledAppQuitDialog()) Loop::Quit();
}

Routine<> FieldView::WaitFadeoutMenuStep1(UI::MenuType menuType) {
    // Switched off before the wait: the picture may have to come from a file, and the fader would
    // show its former texture until then.
    _menuFader->SetEnabled(false);
    _menuFader->SetTexture(co_await Need(FindUIBehaviour<ThumbnailCache>()).GetThumbnail(menuType));
    // Without a picture the fader stays off and the step ends at once, with no fade to wait for.
    if (!_menuFader->GetTexture()) co_return;
    _menuFader->SetEnabled(true);
    co_await EvaluateFadeOutAnimation(_step1);
}

// Where step 1 found no picture this still takes its full time, only unseen.
Routine<> FieldView::WaitFadeoutMenuStep2() {
    co_await EvaluateFadeOutAnimation(_step2);
    _menuFader->SetEnabled(false);
    _menuFader->SetTexture(nullptr);
    // The C library would keep what the menus have used. Giving it back takes longer than a frame.
    Workers::Run([] { malloc_trim(0); }, [](WorkResult<void>) {});
}

Routine<> FieldView::EvaluateFadeOutAnimation(Fade fade) {
    for (float time = 0;;) {
        // At speed 2 and frames of 0.125 s each pass adds 0.25, so the fourth reaches 1. The cap
        // makes the last colour come from the curve at exactly 1. The speed must be above 0, or
        // the loop never ends.
        time = std::min(time + fade.speed * float(Clock::GameDelta()), 1.0f);
        _menuFader->SetColor(Foundation::Alpha(_menuFader->GetColor(), fade.curve.At(time)));
        if (time >= 1) co_return;
        co_await NextFrame();
    }
}

}
