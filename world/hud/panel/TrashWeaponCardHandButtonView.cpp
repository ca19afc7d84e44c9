/*
 * Draws a button from two states, its own interactable flag and whether its cooldown overlay is
 * running. Whatever changes either of them, the overlay's own end included, goes through Show,
 * which works out the look anew.
 */
#include "world/hud/panel/TrashWeaponCardHandButtonView.h"

namespace World {

COMPONENT(TrashWeaponCardHandButtonView);

void TrashWeaponCardHandButtonView::OnCreated() {
    _cooldown->OnFinished = Bind<&TrashWeaponCardHandButtonView::Show>(this);
}

void TrashWeaponCardHandButtonView::SetInteractable(bool isInteractable) {
    _currentInteractable = isInteractable;
    Show();
}

void TrashWeaponCardHandButtonView::StartCooldownAnimation(int64_t reusableTime) {
    _cooldown->Play(reusableTime);
    Show();
}

void TrashWeaponCardHandButtonView::ResetCooldown() {
    _cooldown->Stop();
    Show();
}

void TrashWeaponCardHandButtonView::Show() {
    // Off but cooling down, the button takes taps and is grey; off and not cooling down, it takes
    // none.
    _button->SetInteractable(_currentInteractable || IsCooldown());
    Need(Object().Get<CanvasGroup>()).SetGrey(IsCooldown());
}

}
