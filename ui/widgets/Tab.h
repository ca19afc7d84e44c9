#pragma once

#include "platform/core/Event.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Image.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Tovanel::UI {

using namespace Platform;

// One tab of a TabGroup. The kit's tabs bring their look along; others swap the sprites of two images.
class Tab : public Component, public TakesPointerClick {
  public:
    ENUM(TabState, (Unselected, 0), (Selected, 1), (Disabled, 2));
    struct TabSprites {
        Asset<Sprite> UnSelected, Selected, Disabled;
        bool SetNativeSize = false;
        FIELDS(UnSelected, Selected, Disabled, SetNativeSize);
    };

    // At every tap that it takes; when it becomes the selected one.
    Event<Tab&> OnTabClicked, OnTabSelected;
    // A tap while it is off, for telling the player why.
    Event<> OnDisableTabClick;

    bool IsOn() const { return _isOn; }
    TabState CurrentState() const { return _currentState; }
    // Select and Deselect leave a disabled tab as it is.
    void Select();
    void Deselect();
    // These leave IsOn as it is.
    void SetEnable(bool isEnable);
    void SetCurrentState(TabState state);

    void OnPointerClick(PointerEvent& event) override;
    void OnCreated() override;

    FIELDS(_interactable, _background, _backgroundSprites, _icon, _iconSprites);

  private:
    bool _interactable = true;
    OptionalRef<Image> _background, _icon;
    TabSprites _backgroundSprites, _iconSprites;

    TabState _currentState = TabState::Unselected;
    bool _isOn = false;
};

}
