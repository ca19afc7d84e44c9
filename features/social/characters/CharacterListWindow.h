#pragma once

#include "ui/framework/windows/CharacterIdTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

// A window with players in it, whose profiles lie behind a door. It stands on the stationary node, and stays
// unseen until it says that it is filled.
class CharacterListWindow : public ModalWindowViewBase, public ICloseTriggerReceiver, public ICharacterIdGet {
  public:
    bool IsInitialized() const final { return _isInitialized; }
    void OnCloseTriggered() final { CloseWindow(); }
    int64_t GetCharacterId() final { return _characterIdForProfile; }

    FIELDS_AFTER(ModalWindowViewBase, _toProfile);

  protected:
    void ToProfile(int64_t characterId) {
        _characterIdForProfile = characterId;
        Transition(_toProfile);
    }

    bool _isInitialized = false;

  private:
    UITransitionDestination _toProfile;
    int64_t _characterIdForProfile = -1;
};

}
