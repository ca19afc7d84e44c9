/*
 * Swaps the weapon and food decks when their buttons are clicked. A click first asks both panels
 * whether they are busy; if not, a routine flips the animator parameter, shuts off touches on both
 * decks and opens the target deck once its state is reached.
 */
#include "world/hud/panel/ActiveDeckPanelController.h"

#include "app/session/AccountAgent.h"
#include "platform/core/Id.h"
#include "platform/core/Waits.h"
#include "world/hud/panel/ActiveFoodPanelView.h"
#include "world/hud/panel/ActiveWeaponPanelView.h"

namespace World {

COMPONENT(ActiveDeckPanelAnimator);
COMPONENT(ActiveDeckPanelController);

bool ActiveDeckPanelAnimator::IsWeaponActiveDeckPanel() const {
    return ActiveDeckAnimator().CurrentState() == Id("Weapon");
}

bool ActiveDeckPanelAnimator::IsFoodActiveDeckPanel() const {
    return ActiveDeckAnimator().CurrentState() == Id("Food");
}

// The state is checked from the next frame on, to give the animator time to act on the parameter.
// The longest clip sets a limit: if it lasts 0.5 s, the deck opens after about that time even if
// the state was not reached, so the panel cannot stay closed to touch.
Routine<> ActiveDeckPanelAnimator::SwapTo(bool isWeapon) {
    ActiveDeckAnimator().SetBool(Id("isWeapon"), isWeapon);
    Enable(false, false);
    co_await NextFrame();
    const double deadline = Clock::GameTime() + ActiveDeckAnimator().LongestClip();
    co_await Until([&] {
        return (isWeapon ? IsWeaponActiveDeckPanel() : IsFoodActiveDeckPanel()) ||
               Clock::GameTime() >= deadline;
    });
    if (isWeapon) {
        EnableWeaponActiveDeck();
    } else {
        EnableFoodActiveDeck();
    }
}

void ActiveDeckPanelAnimator::Enable(bool weapons, bool foods) {
    _weaponActiveDeckGroup->SetTakesHits(weapons);
    _foodActiveDeckGroup->SetTakesHits(foods);
    Need(weaponActiveDeckButton->Object().Get<Graphic>()).SetTakesHits(weapons);
    Need(foodActiveDeckButton->Object().Get<Graphic>()).SetTakesHits(foods);
}

void ActiveDeckPanelController::OnCreated() {
    Wire(_activeDeckPanelAnimator->weaponActiveDeckButton,
         Bind<&ActiveDeckPanelController::OnClickSwapToFoodActiveDeck>(this));
    Wire(_activeDeckPanelAnimator->foodActiveDeckButton,
         Bind<&ActiveDeckPanelController::OnClickSwapToWeaponActiveDeck>(this));
}

void ActiveDeckPanelController::OnStart() {
    // Puts touches in line with the weapon deck before the first swap.
    _activeDeckPanelAnimator->EnableWeaponActiveDeck();
    _activeDeckPanelAnimator->SetButtonVisible(App::AccountAgent::Get().IsTutorialCompleted());
}

// Both panels have to exist in the scene, whichever of them is showing.
bool ActiveDeckPanelController::IsDeckPanelBusy() const {
    return Need(FindUIBehaviour<ActiveWeaponPanelView>()).IsBusy() ||
           Need(FindUIBehaviour<ActiveFoodPanelView>()).IsBusy();
}

void ActiveDeckPanelController::OnClickSwapToFoodActiveDeck() {
    // A click while busy is dropped and not kept for later.
    if (!IsDeckPanelBusy()) _activeDeckPanelAnimator->SwapToFoodDeckPanel();
}

void ActiveDeckPanelController::OnClickSwapToWeaponActiveDeck() {
    if (!IsDeckPanelBusy()) _activeDeckPanelAnimator->SwapToWeaponDeckPanel();
}

}
