#pragma once

#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/UIButton.h"
#include "world/hud/panel/RecastOverlay.h"

namespace World {

// The button that sends the hand back to the stock. While it cools down it looks off but takes taps, so that
// the player can be told why.
class TrashWeaponCardHandButtonView final : public Component {
  public:
    const Ref<Tovanel::UI::UIButton>& Button() const { return _button; }

    void SetInteractable(bool isInteractable);
    bool CurrentInteractable() const { return _currentInteractable; }

    void StartCooldownAnimation(int64_t reusableTime);
    void ResetCooldown();
    bool IsCooldown() const { return _cooldown->IsRunning(); }

    void OnCreated() override;

    FIELDS(_button, _cooldown);

  private:
    void Show();

    Ref<Tovanel::UI::UIButton> _button;
    Ref<RecastOverlay> _cooldown;
    bool _currentInteractable = true;
};

}
