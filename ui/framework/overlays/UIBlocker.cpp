/*
 * Moves one dim layer among the windows that ask for it, as the first child of the newest owner.
 * _history keeps the owners in order, so that when one leaves, the layer can go back to the one
 * before. Only when the last has gone does it fade out or park at once under the garage, the
 * parent it was created in. Taps and the exit button both end in the newest owner's
 * OnCloseTriggered.
 */
#include "ui/framework/overlays/UIBlocker.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/touch/Pointers.h"
#include "ui/framework/ExitButtonController.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

COMPONENT(UIBlocker);

namespace {

constexpr double FadeSeconds = 0.1618;

// Not a singleton of the scene: it has to be found while the window that it lies in dies.
Ref<UIBlocker> s_instance;

}

UIBlocker* UIBlocker::Get() { return s_instance.Get(); }

void UIBlocker::OnCreated() {
    s_instance = this;
    _garage = Object().Parent();
    _background->SetEnabled(false);
    Wire(_closeTrigger, Bind<&UIBlocker::OnTapped>(this));
    // Asked at the press, because the typing may be over by the time OnTapped runs.
    _presses = Pointers::OnPressed.Add(
        [this](std::span<const PointerRecord>) { _hasEndedTyping = Utility::InputField::IsAnyEdited(); });
}

void UIBlocker::Show(UIParent& owner) {
    // A window that shows again moves to the end: A, B becomes B, A. Listed once, it is also gone
    // after one Remove.
    std::erase(_history, Ref(owner));
    _history.emplace_back(owner);
    SetOwner(owner);
    // If the layer is up already, SetOwner has done all that is needed; another Push would add a
    // second exit button entry.
    if (std::exchange(_isShown, true)) return;

    _fade.Kill();
    _background->SetEnabled(true);
    _background->SetColor(Color(glm::vec3(_background->GetColor()), 0));
    _fade = AnimateAlpha(*_background, _backgroundAlpha, FadeSeconds);
    ShowExitButton(owner.BlockerExitButtonType);
}

void UIBlocker::Hide(UIParent& owner) {
    if (!Remove(owner)) return;
    _fade.Kill();
    // _isShown is false from here on, but the layer stays in the window until the fade ends and
    // Park runs.
    _fade = AnimateAlpha(*_background, 0, FadeSeconds).OnComplete(Bind<&UIBlocker::Park>(this));
}

void UIBlocker::HideImmediately(UIParent& owner) {
    if (Remove(owner)) Park();
}

void UIBlocker::Leave(UIParent& window) {
    HideImmediately(window);
    // After a Hide the window is no longer an owner, yet the layer may still be fading out inside
    // it. It has to leave now, or it would go with the window.
    if (Object().Parent() == &window.Object()) Park();
}

bool UIBlocker::Remove(UIParent& owner) {
    if (!std::erase(_history, Ref(owner))) return false;
    // Owners that no longer exist are dropped too, so that back() can be dereferenced below.
    std::erase_if(_history, [](const Ref<UIParent>& other) { return !other; });
    if (!_history.empty()) {
        SetOwner(*_history.back());
        return false;
    }
    _isShown = false;
    HideExitButton();
    return true;
}

void UIBlocker::SetOwner(UIParent& owner) {
    Object().SetParent(&owner.Object(), Keep::Local);
    Object().MoveToFirst();
    _closeTrigger->ResetTrigger();
    if (ExitButtonController* buttons = ExitButtonController::Get()) {
        buttons->ReplaceIn(*_exitButtonHolder, owner.BlockerExitButtonType);
        buttons->ResetTrigger();
    }
}

void UIBlocker::ShowExitButton(ExitButtonType type) {
    if (ExitButtonController* buttons = ExitButtonController::Get(); buttons && _isActiveExitButton)
        buttons->Push(type, *_exitButtonHolder, Bind<&UIBlocker::OnCloseTriggered>(this));
}

void UIBlocker::HideExitButton() {
    if (ExitButtonController* buttons = ExitButtonController::Get()) buttons->RemoveFrom(*_exitButtonHolder);
}

void UIBlocker::Park() {
    _fade.Kill();
    _background->SetEnabled(false);
    if (_garage) Object().SetParent(_garage.Get(), Keep::Local);
}

bool UIBlocker::IsBehind(const UIParent& window) const {
    return !_history.empty() && _history.back() == &window;
}

// A tap that ends the typing is not for the window too.
void UIBlocker::OnTapped() {
    if (!_hasEndedTyping) OnCloseTriggered();
}

void UIBlocker::OnCloseTriggered() {
    if (!_history.empty() && _history.back()) _history.back()->OnCloseTriggered();
}

}
