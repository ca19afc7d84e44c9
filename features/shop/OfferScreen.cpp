/*
 * Keeps one overriding action for the screen's back button, and fades a page out when its turn
 * ends. While an action is held, one exit button stays pushed; running or clearing the action pops
 * it again. The notice is a dialog with a single button, awaited until it is answered.
 */
#include "features/shop/OfferScreen.h"

#include "data/events/DialogEvents.h"
#include "platform/ui/CanvasAnimations.h"

namespace Tovanel::UI {

namespace {

constexpr double FadeSeconds = 0.128;

}

Routine<> ShowOfferNotice(int32_t dialogId, std::vector<FormatArgument> comment,
                          std::vector<FormatArgument> title) {
    co_await Events::DialogEvent::ShowRichAsync({.MasterDialogNotificationId = dialogId,
                                                 .TitleFormatParameter = std::move(title),
                                                 .CommentFormatParameter = std::move(comment),
                                                 .MasterButtonIds = {Events::CommonButton::Ok},
                                                 .DefaultButton = Events::CommonButton::Ok});
}

void OfferScreen::SetBackButton(ExitButtonType type, Delegate<void()> action) {
    // A page that comes back from one of its windows has kept its button.
    if (!std::exchange(_onBackButton, std::move(action))) PushExitButton(type);
}

void OfferScreen::ResetBackButton() {
    if (std::exchange(_onBackButton, {})) PopExitButton();
}

void OfferScreen::OnClickBackButton() {
    if (!_onBackButton) return CloseWindow();
    // Copied because the action may itself set or clear _onBackButton while it runs.
    const Delegate<void()> action = _onBackButton;
    action();
    ResetBackButton();
}

void OfferPage::OnEnd() {
    _loading.Stop();
    // Behind its own window, or already out of the hierarchy, the page is neither faded nor told
    // that it was left.
    if (GetUIParent().CurrentSubWindow() || !Object().IsActiveInHierarchy()) return;
    Fade(false);
    OnLeave();
}

void OfferPage::Fade(bool isShown) {
    _fadeGroup->SetTakesHits(isShown);
    // A fade still running would go on writing the same alpha.
    _fade.Kill();
    _fade = AnimateAlpha(*_fadeGroup, isShown ? 1 : 0, FadeSeconds).Ease(Ease::OutCubic);
}

}
