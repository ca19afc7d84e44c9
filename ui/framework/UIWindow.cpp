#include "ui/framework/UIWindow.h"

#include "platform/ui/controls/Selection.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

COMPONENT(UIWindow);

void UIWindow::OnCreated() {
    UIParent::OnCreated();
    if (!IsModal() || Object().Get<UIAnimation>()) return;
    // The blocker lies in this object and must stand still: it only hands its states on to the panel below.
    UIAnimation& animation = *Object().Add<UIAnimation>();
    animation.states = {{.state = "Show"}, {.state = "Hide"}};
    animation.SetIgnoreHierarchy(true);
}

void UIWindow::OnEnabled() {
    Object().MoveToLast();
    // Return means nothing that this covers, unless the player is writing there.
    if (!Utility::InputField::IsAnyEdited()) Selection::Select(nullptr);
    UIParent::OnEnabled();
}

bool UIWindow::IsModal() const { return FindUIBehaviour<ModalWindowViewBase>(); }

void UIWindow::Close(ExitResultPtr exitResult) {
    // The first answer holds.
    if (!IsActiveAndEnabled() || IsClosing()) return;
    StopFetching();
    // A window that it was still opening.
    if (_currentSubWindowNodeId != _currentNodeId) CloseCurrentSubWindow();
    UINode& source = CurrentNode() ? *CurrentNode() : *_blueprint.GetBaseViewNode();
    StartTransition(source, *_blueprint.GetExitNode(), std::move(exitResult));
}

void UIWindow::ChangeCurrentNode(UINode& nextNode, const ExitResultPtr& exitResult) {
    UIParent::ChangeCurrentNode(nextNode, exitResult);
    if (nextNode.Id == UIBlueprint::ExitNodeId && _parent) _parent->OnSubWindowExited(exitResult);
}

void UIWindow::ForceClose(bool fade) {
    const Ref<UIParent> opener = _parent;
    const SubWindowNode* const door = _blueprint.GetSubWindowNodeFromId(_currentNodeId);
    UINode* next = door ? &NodeAfter(*door, nullptr) : nullptr;
    // Its opener is to take no edge, and no other window is to open.
    if (!next || !_blueprint.ContainViewNode(next->Id)) next = _blueprint.GetBaseViewNode();
    Jump(*next);
    if (opener) opener->ForceClose(fade);
}

void UIWindow::FollowWithBlur(const UINode&, const UINode& destination) {
    if (destination.Id != UIBlueprint::ExitNodeId || !_parent || _parent->Parent()) return;
    if (const SubWindowNode* door = _parent->CurrentSubWindowNode(); door && door->Door.useBlurBg)
        HideBlurBg();
}

std::string UIWindow::ExitEdgeClass(const UINode& source) const {
    if (!_exitClass.empty() && _blueprint.ContainViewNode(source.Id)) return _exitClass;
    return IsModal() ? "ModalWindowTransition" : "";
}

}
