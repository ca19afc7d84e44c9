#pragma once

#include "platform/animation/Animator.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/framework/UIBehaviour.h"

namespace World {

using namespace Platform;

// Turns from the weapon cards to the foods and back, by the animator beside it. Neither takes a finger
// meanwhile.
class ActiveDeckPanelAnimator final : public Component {
  public:
    // The button that shows with that deck, and leads to the other.
    Ref<Tovanel::UI::UIButton> weaponActiveDeckButton, foodActiveDeckButton;

    void SwapToWeaponDeckPanel() { _swap.Start(*this, SwapTo(true)); }
    void SwapToFoodDeckPanel() { _swap.Start(*this, SwapTo(false)); }
    void EnableWeaponActiveDeck() { Enable(true, false); }
    void EnableFoodActiveDeck() { Enable(false, true); }
    bool IsWeaponActiveDeckPanel() const;
    bool IsFoodActiveDeckPanel() const;
    void SetButtonVisible(bool isVisible) { _switchRoot->SetActive(isVisible); }

    FIELDS(weaponActiveDeckButton, foodActiveDeckButton, _weaponActiveDeckGroup, _foodActiveDeckGroup,
           _switchRoot);
    CALLS(SwapButtonToWeaponActiveDeck, SwapButtonToFoodActiveDeck);

  private:
    Animator& ActiveDeckAnimator() const { return Need(Object().Get<Animator>()); }
    Routine<> SwapTo(bool isWeapon);
    void Enable(bool weapons, bool foods);
    void SwapButtonToWeaponActiveDeck() { foodActiveDeckButton->Object().MoveToFirst(); }
    void SwapButtonToFoodActiveDeck() { weaponActiveDeckButton->Object().MoveToFirst(); }

    Ref<CanvasGroup> _weaponActiveDeckGroup, _foodActiveDeckGroup;
    Ref<SceneObject> _switchRoot;
    RoutineSlot _swap;
};

// The two decks that share the battle panel. The tutorial knows only the weapons.
class ActiveDeckPanelController final : public Tovanel::UI::UIBehaviour {
  public:
    bool IsDeckPanelBusy() const;

    void OnCreated() override;
    void OnStart() override;

    FIELDS_AFTER(UIBehaviour, _activeDeckPanelAnimator);

  private:
    void OnClickSwapToFoodActiveDeck();
    void OnClickSwapToWeaponActiveDeck();

    Ref<ActiveDeckPanelAnimator> _activeDeckPanelAnimator;
};

}
