#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

namespace {

// What the sub menu offers to somebody who is not in the game, and the way to restore an account.
class SupportMenuMainState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return true; }

    void OnCreated() override {
        Wire(_optionButton, WhileAlive(*this, [this] { Transition(_openOptionWindow); }));
        Wire(_restoreButton, WhileAlive(*this, [this] { Transition(_openRestoreWindow); }));
    }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _optionButton, _restoreButton, _openOptionWindow, _openRestoreWindow);

  private:
    Ref<UIButton> _optionButton, _restoreButton;
    UITransitionDestination _openOptionWindow, _openRestoreWindow;
};

COMPONENT(SupportMenuMainState);

}

}
