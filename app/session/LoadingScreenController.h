#pragma once

#include "platform/scene/Singletons.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// The node on which the loading screen rests while it is not shown.
class IdleState final : public UIBehaviour {
  public:
    void ToShow() { Transition(_toShow); }

    FIELDS_AFTER(UIBehaviour, _toShow);

  private:
    UITransitionDestination _toShow;
};

// The picture that covers loading. Its caller fades out, shows it, fades in, works, hides it, and fades in
// again.
class LoadingScreenController final : public SingletonComponent<LoadingScreenController> {
  public:
    // Null before the start-up has made it.
    static LoadingScreenController* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    // Both wait for the master data. Show does not wait for the picture; Hide ends with the screen faded out.
    Routine<> Show(int32_t masterAreaId = -1);
    Routine<> Hide();

    bool IsShowing() const;
    static bool IsInitialized();
    // The area of the last Show that it took.
    int32_t MasterAreaId() const { return _masterAreaId; }

    // The address of a picture that chance has chosen.
    std::string GetBackgroundPath() const;

    FIELDS(_uiParent, _idleState, _defaultTexture, _probabilityForSelectFromSetting);

  private:
    Ref<UIParent> _uiParent;
    Ref<IdleState> _idleState;
    std::string _defaultTexture;
    // In percent: how often the picture is one of the master data's.
    int32_t _probabilityForSelectFromSetting = 100;

    int32_t _masterAreaId = -1;
};

}
