/*
 * Runs a screen that has its own canvas: it registers with the UI manager when created,
 * unregisters when destroyed, and makes its blurred field on first use. CloseToRoot jumps out of
 * an open window's door to a view node, ForceClose also takes the blur away, and FollowWithBlur
 * shows or hides it by the doors at the two ends of an edge.
 */
#include "ui/framework/UIRoot.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/system/Resources.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/UIBlurBg.h"

namespace Tovanel::UI {

COMPONENT(UIRoot);

namespace {

bool AsksForBlur(const UINode& node) {
    const auto* const door = dynamic_cast<const SubWindowNode*>(&node);
    return door && door->Door.useBlurBg;
}

}

void UIRoot::OnCreated() {
    if (!Object().Get<CanvasScaler>()) Object().Add<CanvasScaler>();
    UIParent::OnCreated();
    Canvas().sortsAlone = true;
    if (UIManager* manager = UIManager::Get()) manager->RegisterRoot(*this);
}

void UIRoot::OnEnabled() {
    // A guest keeps the place that its host's template gives it.
    if (Canvas().IsRoot()) Object().MoveToLast();
    UIParent::OnEnabled();
}

void UIRoot::OnDestroyed() {
    UIParent::OnDestroyed();
    if (UIManager* manager = UIManager::Get()) manager->UnregisterRoot(*this);
}

bool UIRoot::HasBlurBg() const { return bool(_blurBg); }

UIBlurBg& UIRoot::BlurBg() {
    if (!_blurBg) {
        UIBlurBg& made = *Instantiate(Resources::Load<UIBlurBg>(UIBlurBg::BlurBgTemplatePath), &Object());
        made.Object().MoveToFirst();
        // What else belongs to the field would stand out sharply against it.
        auto& canvas = *made.Object().Add<Platform::Canvas>();
        canvas.sortsAlone = true;
        // One below the base of the contents layer: a base of 100 gives 99. Without a manager the
        // canvas keeps the order it was made with.
        if (const UIManager* manager = UIManager::Get())
            canvas.sortingOrder = manager->SortOrderBase(SortOrderLevel::Contents) - 1;
        _blurBg = &made;
    }
    return static_cast<UIBlurBg&>(*_blurBg);
}

void UIRoot::CloseToRoot() {
    const SubWindowNode* const door = CurrentSubWindowNode();
    if (!door) return;
    UINode& next = NodeAfter(*door, nullptr);
    // With no result the door's exit keys are ignored. A next node that is itself a door or the
    // exit gives way to the base view, so the jump opens no other window.
    Jump(Blueprint().ContainViewNode(next.Id) ? next : *Blueprint().GetBaseViewNode());
}

void UIRoot::ForceClose(bool fade) {
    // A solo root goes with its window.
    const Ref<UIBlurBg> blur = _blurBg.As<UIBlurBg>();
    CloseToRoot();
    // Null if no blur was ever made, or if it was destroyed during CloseToRoot.
    if (!blur) return;
    if (fade) {
        blur->Hide();
    } else {
        blur->ForceHide();
    }
}

// The destination is asked first, so an edge between two blurred doors keeps the field up.
void UIRoot::FollowWithBlur(const UINode& source, const UINode& destination) {
    if (AsksForBlur(destination)) {
        ShowBlurBg();
    } else if (AsksForBlur(source)) {
        HideBlurBg();
    }
}

}
