#pragma once

#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/OpenWindow.h"

namespace Tovanel::UI {

class IReceiveExitParamValue {
  public:
    virtual void OnReceiveExitParamValue(const std::string& param, const std::any& value) = 0;

  protected:
    ~IReceiveExitParamValue() = default;
};

// The base node of a solo root: it goes into the window, and tells of the return.
class BaseState final : public UIBehaviour, public ISourceClassGet, public ISubWindowFailedReceiver {
  public:
    void ToSubWindow(Component* sourceClass, Delegate<void()> onClose);
    Component* GetSourceClass() override { return _sourceClass.Get(); }

    void OnStart() override;
    void OnSubWindowFailed() override { OnStart(); }

    FIELDS_AFTER(UIBehaviour, _toModal);

  private:
    UITransitionDestination _toModal;

    Ref<Component> _sourceClass;
    Delegate<void()> _onCloseAction;
};

// A root that is there for one window, which code opens. OpenWindow is the short way to it.
class SoloWindowView final : public UIBehaviour,
                             public ISourceValueGet,
                             public IReceiveExitParamValue,
                             public ITransitionEndToSubWindowNode {
  public:
    // Without a parent the root goes with the scene. Null, and a line in the log, where none can be made.
    static SoloWindowView* Instantiate(const std::string& key, SceneObject* parent = nullptr);
    static SoloWindowView* Instantiate(const Door& door, SceneObject* parent = nullptr);

    // `onClose` also comes for a window that can't be had, but not for a root that is destroyed.
    void Open(bool selfDestroy, Component* sourceClass, std::any sourceValue = {},
              Delegate<void(const WindowExit&)> onClose = {});

    const std::any& GetSourceValue() override;
    void OnTransitionEndToSubWindowNode() override;
    void OnReceiveExitParamValue(const std::string& param, const std::any& value) override;

    FIELDS_AFTER(UIBehaviour, _baseState);

  private:
    Ref<BaseState> _baseState;

    std::any _sourceValue;
    bool _isValueTaken = false;
    WindowExit _result;
};

// The edge out of a door that tells what the window has closed with.
class ReceiveExitParamTransition final : public UITransitionBehaviour {
  public:
    void OnStart() override;
    bool IsFinished() override { return true; }
};

}
