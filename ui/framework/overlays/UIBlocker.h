#pragma once

#include "platform/motion/Animation.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIParent.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// The one dim layer of all windows that ask for it. It lies behind the newest of them, which a tap on it or
// on its exit button asks to close.
class UIBlocker final : public Component {
  public:
    // Null before the UI manager is there.
    static UIBlocker* Get();

    void Show(UIParent& owner);
    // These do nothing for a window that is no owner.
    void Hide(UIParent& owner);
    void HideImmediately(UIParent& owner);
    // For a window that is about to go, and would take the blocker along.
    void Leave(UIParent& window);

    // For the next time that it appears.
    void SetActiveExitButton(bool isActive) { _isActiveExitButton = isActive; }
    bool IsAnimation() const { return _fade.IsActive(); }
    bool IsShown() const { return _isShown; }
    // Whether this is the newest of its windows.
    bool IsBehind(const UIParent& window) const;

    void OnCloseTriggered();

    void OnCreated() override;

    FIELDS(_background, _backgroundAlpha, _closeTrigger, _exitButtonHolder);

  private:
    // True where it was the last owner; else the blocker lies behind the newest that is left.
    bool Remove(UIParent& owner);
    void SetOwner(UIParent& owner);
    void OnTapped();
    void ShowExitButton(ExitButtonType type);
    void HideExitButton();
    void Park();

    Ref<Image> _background;
    float _backgroundAlpha = 0.6f;
    Ref<UIButton> _closeTrigger;
    Ref<Rectangle> _exitButtonHolder;

    Ref<SceneObject> _garage;
    // The owners, the newest last.
    std::vector<Ref<UIParent>> _history;
    Animation _fade;
    // Or on its way there.
    bool _isShown = false;
    bool _isActiveExitButton = true;
    // The latest press took the keyboard away from a field.
    bool _hasEndedTyping = false;
    Subscription _presses;
};

}
