#pragma once

#include "platform/core/Event.h"
#include "ui/widgets/OwnLooks.h"

namespace Tovanel::UI {

// One choice of a RadioGroup. The kit's have a StateLook beside them.
class RadioButton : public RadioButtonLook {
  public:
    Event<RadioButton&> OnClick;
    // A tap while it is off, for telling the player why.
    Event<> OnDisableButtonClick;

    bool IsSelected() const { return _isSelected; }
    void SetSelected(bool isSelected);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    FIELDS_AFTER(RadioButtonLook, _invokeIfAlreadySelected);

  protected:
    void DoStateTransition(SelectionState state, bool instant) override;
    void InstantClearState() override;
    void UpdateSelectionState() override;

  private:
    bool IgnoresTaps(const PointerEvent& event) const;

    bool _invokeIfAlreadySelected = false;
    // A tap that no state has followed yet.
    bool _isPointerClick = false;
    bool _isSelected = false;
};

}
