#pragma once

#include "platform/core/Routine.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

// What the scenes of a closed and of a moved service share.
namespace App {

inline constexpr float FarewellFadeDuration = 0.5f;

// Shows the scene, and sets up the account link.
Platform::Routine<> BeginFarewell();
// False when it has failed, and the error path has been taken.
Platform::Routine<bool> LoginOrErrorScene();

// A window that only its own buttons can close.
class FarewellWindow : public Tovanel::UI::ModalWindowViewBase, public Tovanel::UI::ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override {}
    void OnClickSupportMenuButton();

  protected:
    void GoOn() { CloseWindow("Close", true); }
};

}
