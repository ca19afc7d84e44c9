/*
 * Plays a modal window's entrance or exit and keeps the edge unfinished while that runs. OnStart
 * picks the window and hides one that is entered; OnUpdate begins the animation once the window is
 * ready, and IsFinished waits for its end. A null _modalViewBase means that there is nothing to
 * play, and the edge is finished at once. For edges that carry a value, the last method finds who
 * may receive it when a window closes.
 */
#include "ui/framework/windows/ModalWindowTransition.h"

#include "app/session/ProcessingScreen.h"
#include "platform/core/Waits.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

COMPONENT(ModalWindowTransition);

namespace {

// The window is unseen until what it has asked for is there, and touches are blocked.
Routine<> ShowThatItIsAwaited(Ref<ModalWindowViewBase> view) {
    const BusyIfSlow slow;
    // Closing ends the wait as well, or the busy sign would outlast a window that is never
    // initialized.
    co_await Until([&] { return view->GetUIParent().IsClosing() || view->IsInitialized(); });
}

}

auto ModalWindowTransition::Target() const -> TargetType {
    // An edge whose ends lie in the same window leads to its exit, so that window is left. Between
    // two different windows it is the one entered. A written type overrides both.
    return _targetType.value_or(&SourceParent() == &DestinationParent() ? TargetType::Source
                                                                        : TargetType::Destination);
}

void ModalWindowTransition::OnStart() {
    const bool isLeft = Target() == TargetType::Source;
    UIParent& window = isLeft ? SourceParent() : DestinationParent();
    auto* const view = window.FindUIBehaviour<ModalWindowViewBase>();
    auto* const animation = window.Object().Get<UIAnimation>();
    _hasBegun = false;
    // A window that closes before it was ever shown has nothing to hide.
    const bool isUnseen = isLeft && !window.Canvas().IsEnabled();
    _modalViewBase = isUnseen || !animation ? nullptr : view;
    // One that has closed in its own start is left to its closing.
    if (!isLeft && window.IsClosing()) {
        window.Canvas().SetEnabled(false);
        _modalViewBase = nullptr;
    }
    if (!_modalViewBase) return;
    animation->Stop(false);
    if (!isLeft) window.Canvas().SetEnabled(false);
    // Tried at once, so that a window that is already initialized, or one that is left, begins
    // without waiting for the next update. The waiting routine starts only if that did not happen.
    ModalWindowTransition::OnUpdate();
    if (!_hasBegun) view->Start(ShowThatItIsAwaited(Ref(view)));
}

void ModalWindowTransition::OnUpdate() {
    if (!_modalViewBase || _hasBegun) return;
    const bool isLeft = Target() == TargetType::Source;
    UIParent& window = _modalViewBase->GetUIParent();
    // Only a window that is entered has to wait; one that is left hides whether or not it was ever
    // initialized.
    if (!isLeft &&
        (window.IsClosing() || !static_cast<ModalWindowViewBase&>(*_modalViewBase).IsInitialized()))
        return;
    _hasBegun = true;
    window.Canvas().SetEnabled(true);
    window.Object().Get<UIAnimation>()->Play(_nameAnimation.value_or(isLeft ? "Hide" : "Show"));
}

bool ModalWindowTransition::IsFinished() {
    if (!_modalViewBase) return true;
    return _hasBegun && !_modalViewBase->GetUIParent().Object().Get<UIAnimation>()->IsPlaying();
}

std::vector<UIBehaviour*> ModalWindowWithArgTransition::BehavioursAfterClosing() const {
    const UIParent* const opener = SourceParent().Parent();
    const SubWindowNode* const door = opener ? opener->CurrentSubWindowNode() : nullptr;
    if (!door) return {};
    // The node's behaviours come before the stationary ones, because GetFromParent takes the first
    // that fits.
    std::vector<UIBehaviour*> found = opener->GetUIBehaviours(opener->NodeAfter(*door, nullptr).Id);
    for (UIBehaviour* stationary : opener->GetBehaviours<UIBehaviour>(UIParent::NodeIdAsNone, true))
        found.push_back(stationary);
    return found;
}

}
