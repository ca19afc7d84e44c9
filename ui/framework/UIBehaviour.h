#pragma once

#include "platform/scene/ComponentFields.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/UIParent.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

// The code of a screen, bound to a node of its graph. Its runner alone calls OnStart, whenever the node
// becomes current, and OnEnd. Its routines go on after its end, until the screen goes.
//
//     FIELDS_AFTER(UIBehaviour, AS(_okButton, "ok"), _toSelect);
class UIBehaviour : public Component {
  public:
    // Any name makes a node of it; "Stationary" lasts as long as the screen.
    std::string node = UIParent::BaseNodeName;
    FIELDS(node);

    ~UIBehaviour() override;

    virtual void OnEnd() {}
    // From its start to its end.
    bool IsEnable() const { return _isEnable; }

    // Does nothing for a destination that was left out.
    void Transition(const UITransitionDestination& destination);
    bool HasTransitionProcess() const { return GetUIParent().IsInTransition(); }

    // These throw in a root. An empty parameter is no result.
    virtual void CloseWindow(const std::string& exitParam);
    virtual void CloseWindowWith(ExitResultPtr exitResult);
    void CloseWindow() { CloseWindow(std::string()); }
    // For whoever awaits OpenWindow.
    void CloseWindow(std::string exitParam, std::any value);

    UIParent& GetUIParent() const { return Need(_uiParent); }
    int32_t ViewId() const { return _viewId; }

    // Finds a behaviour of the same screen.
    template <class T>
    T* FindUIBehaviour() const {
        return GetUIParent().FindUIBehaviour<T>();
    }
    template <class T>
    T* GetCurrentNodeUIBehaviour() const {
        const UINode* const current = GetUIParent().CurrentNode();
        return current ? GetUIParent().GetUIBehaviour<T>(current->Id) : nullptr;
    }

  protected:
    // As in Wire.h, for OnCreated; these buttons are also armed again whenever the behaviour starts.
    void Wire(const Ref<UIButton>& button, Delegate<void()> action, Rearm rearm = Rearm::Soon);
    void WireRoutine(const Ref<UIButton>& button, Delegate<Routine<>()> routine);

    // Before a screen opens a window or a dialog by itself: one that is still coming in would take the
    // blocker away from what it has opened.
    Routine<> ScreenStands() const;

  private:
    friend class UIParent;
    void Begin();

    UIParent* _uiParent = nullptr;
    int32_t _viewId = UIParent::NodeIdAsNone;
    bool _isEnable = false;
    std::vector<Ref<UIButton>> _wired;
};

// For a node that only makes authored calls when it starts and ends.
class UIBehaviourWithEnvet : public UIBehaviour {
  public:
    void OnStart() override;
    void OnEnd() override;

    std::vector<AuthoredCall> onStartEvent, onEndEvent;
    FIELDS_AFTER(UIBehaviour, onStartEvent, onEndEvent);
};

}
