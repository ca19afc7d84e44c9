/*
 * Keeps one tab's state and shows it on the look beside it and on two optional images. A tap
 * raises OnTabClicked and then goes through Select, which raises OnTabSelected if the tab was off.
 * Deselecting the former tab is left to whoever listens to that event. SetCurrentState changes
 * what is shown, not whether the tab is on.
 */
#include "ui/widgets/Tab.h"

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/ControlState.h"

namespace Tovanel::UI {

COMPONENT(Tab);

namespace {

// An image for which no sprites are authored keeps its own.
void ShowSprite(Image* image, const Tab::TabSprites& sprites, Tab::TabState state) {
    // One authored sprite is enough to take over the image; a state without its own then gets an
    // empty asset.
    if (!image || !(sprites.UnSelected || sprites.Selected || sprites.Disabled)) return;
    using enum Tab::TabState;
    image->SetSprite((state == Selected   ? sprites.Selected
                      : state == Disabled ? sprites.Disabled
                                          : sprites.UnSelected)
                         .Shared());
}

}

// Disabled comes before selected when both apply.
void Tab::OnCreated() {
    // Its screen may have selected it in its own created hook.
    SetCurrentState(!_interactable ? TabState::Disabled : _isOn ? TabState::Selected : TabState::Unselected);
}

void Tab::Select() {
    if (_isOn || !_interactable) return;
    // Set before the event, so a listener that calls Select again returns at once.
    _isOn = true;
    SetCurrentState(TabState::Selected);
    OnTabSelected.Raise(*this);
}

void Tab::Deselect() {
    if (!_isOn || !_interactable) return;
    _isOn = false;
    SetCurrentState(TabState::Unselected);
}

void Tab::SetEnable(bool isEnable) {
    // A repeated value changes nothing, so a selected tab that is enabled again while already
    // enabled keeps its look.
    if (std::exchange(_interactable, isEnable) != isEnable)
        SetCurrentState(isEnable ? TabState::Unselected : TabState::Disabled);
}

void Tab::SetCurrentState(TabState state) {
    _currentState = state;
    ShowBeside(Object(),
               state == TabState::Selected   ? ControlState::Selected
               : state == TabState::Disabled ? ControlState::Disabled
                                             : ControlState::Normal,
               true);
    ShowSprite(_background.Get(), _backgroundSprites, state);
    ShowSprite(_icon.Get(), _iconSprites, state);
    // Comes after the sprite is set, because the size is taken from it.
    if (_background && _backgroundSprites.SetNativeSize) _background->SetNativeSize();
}

void Tab::OnPointerClick(PointerEvent& event) {
    if (event.Button != 0) return;
    if (_currentState == TabState::Disabled) return OnDisableTabClick.RaiseSafely();
    // Raised for a tab that is already on as well; Select then returns without its own event.
    OnTabClicked.Raise(*this);
    Select();
}

}
