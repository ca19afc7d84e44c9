/*
 * Opens one window from code through a root made for it, and hands what the window closed with
 * back to the caller. Open keeps the order and sends the base node into the window; when the node
 * starts again on the return, it runs the close action kept there. ReceiveExitParamTransition has
 * to give the view its result before that, or the caller gets an empty one.
 */
#include "ui/framework/windows/SoloWindowView.h"

#include "platform/core/Log.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

COMPONENT(BaseState);
COMPONENT(SoloWindowView);
COMPONENT(ReceiveExitParamTransition);

namespace {

SoloWindowView* Make(const Door* door, SceneObject* parent, const std::string& key) {
    UIManager* const manager = UIManager::Get();
    if (manager && door) return manager->CreateSoloRoot(*door, parent, key).FindUIBehaviour<SoloWindowView>();
    // The key is logged only where no door was found; otherwise the door tells its own name.
    Log::Error("There is no window to open: " + (door ? door->Name() : key));
    return nullptr;
}

}

void BaseState::ToSubWindow(Component* sourceClass, Delegate<void()> onClose) {
    _sourceClass = sourceClass;
    _onCloseAction = std::move(onClose);
    Transition(_toModal);
}

// Runs on the return and also when the window failed to open, so the close action comes either
// way.
void BaseState::OnStart() {
    _sourceClass = nullptr;
    // Last, since it may open the window again.
    TakeOut(_onCloseAction)();
}

SoloWindowView* SoloWindowView::Instantiate(const std::string& key, SceneObject* parent) {
    const UIManager* const manager = UIManager::Get();
    return Make(manager ? manager->FindSoloDoor(key) : nullptr, parent, key);
}

SoloWindowView* SoloWindowView::Instantiate(const Door& door, SceneObject* parent) {
    return Make(&door, parent, {});
}

void SoloWindowView::Open(bool selfDestroy, Component* sourceClass, std::any sourceValue,
                          Delegate<void(const WindowExit&)> onClose) {
    _sourceValue = std::move(sourceValue);
    _isValueTaken = false;
    _result = {};
    _baseState->ToSubWindow(sourceClass, [this, selfDestroy, onClose = std::move(onClose)] {
        _sourceValue.reset();
        // First, so that the callback finds its key free.
        if (selfDestroy) Destroy(&Object());
        // The result is taken out before the call, so that a callback which opens this view again
        // starts with an empty one.
        onClose(std::exchange(_result, {}));
    });
}

const std::any& SoloWindowView::GetSourceValue() {
    _isValueTaken = true;
    return _sourceValue;
}

void SoloWindowView::OnTransitionEndToSubWindowNode() {
    // An order counts as taken once GetSourceValue was called, whatever the caller did with it.
    if (_sourceValue.has_value() && !_isValueTaken)
        Log::Error(Object().Name() + " was opened with an order, and its door has no edge that takes it");
}

void SoloWindowView::OnReceiveExitParamValue(const std::string& param, const std::any& value) {
    _result = {param, value};
}

void ReceiveExitParamTransition::OnStart() {
    auto* const receiver = FindInSource<IReceiveExitParamValue>();
    if (!receiver) return;
    // Another kind of exit result, or none, is passed on as an empty name and an empty value.
    const auto result = std::dynamic_pointer_cast<const UIWindowExitResultWithValue>(SourceExitResult());
    receiver->OnReceiveExitParamValue(result ? result->ExitParam : "",
                                      result ? result->ParamValue : std::any());
}

}
