/*
 * Lets the code of a screen move through its graph, close its window and wire its buttons, with
 * the UIParent doing the actual moves. Buttons wired here are remembered, so that each start can
 * arm them again.
 */
#include "ui/framework/UIBehaviour.h"

#include "platform/core/Waits.h"
#include "ui/framework/UIWindow.h"

namespace Tovanel::UI {

COMPONENT(UIBehaviourWithEnvet);

UIBehaviour::~UIBehaviour() {
    // The parent has to drop its record of this behaviour before the memory goes.
    if (_uiParent) _uiParent->Forget(*this);
}

void UIBehaviour::Begin() {
    _isEnable = true;
    // Armed before OnStart, so a button used on the last visit answers again. Buttons destroyed
    // meanwhile are skipped.
    for (const Ref<UIButton>& button : _wired)
        if (button) button->ResetTrigger();
    OnStart();
}

void UIBehaviour::Transition(const UITransitionDestination& destination) {
    if (destination) GetUIParent().ChangeView(destination);
}

void UIBehaviour::CloseWindow(const std::string& exitParam) {
    CloseWindowWith(exitParam.empty() ? nullptr : std::make_shared<UIWindowExitResult>(exitParam));
}

void UIBehaviour::CloseWindow(std::string exitParam, std::any value) {
    CloseWindowWith(std::make_shared<UIWindowExitResultWithValue>(std::move(exitParam), std::move(value)));
}

void UIBehaviour::CloseWindowWith(ExitResultPtr exitResult) {
    auto* const window = dynamic_cast<UIWindow*>(&GetUIParent());
    if (!window) throw InvalidOperation(Object().Name() + " is no window, and can't be closed");
    window->Close(std::move(exitResult));
}

void UIBehaviour::Wire(const Ref<UIButton>& button, Delegate<void()> action, Rearm rearm) {
    _wired.push_back(button);
    UI::Wire(button, std::move(action), rearm);
}

void UIBehaviour::WireRoutine(const Ref<UIButton>& button, Delegate<Routine<>()> routine) {
    _wired.push_back(button);
    UI::WireRoutine(*this, button, std::move(routine));
}

// Lets at least one frame pass, then waits while the opener is in transition. A screen without an
// opener goes on after that frame.
Routine<> UIBehaviour::ScreenStands() const {
    co_await NextFrame();
    co_await Until([this] {
        const UIParent* const opener = GetUIParent().Parent();
        return !opener || !opener->IsInTransition();
    });
}

void UIBehaviourWithEnvet::OnStart() {
    for (const AuthoredCall& call : onStartEvent) call.Run();
}

void UIBehaviourWithEnvet::OnEnd() {
    for (const AuthoredCall& call : onEndEvent) call.Run();
}

}
