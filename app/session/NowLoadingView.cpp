/*
 * Switches the loading mark on and off by its root object and its canvas together, and while the
 * canvas is enabled keeps it on the current camera and in its sorting place with every late
 * update.
 */
#include "app/session/NowLoadingView.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

COMPONENT(NowLoadingView);

void NowLoadingView::OnCreated() {
    SingletonComponent::OnCreated();
    // The mark starts hidden, however the scene was saved.
    Hide();
}

void NowLoadingView::SetShow(bool isShow) {
    if (!Exists()) return;
    const NowLoadingView& view = *Get(false);
    view._root->SetActive(isShow);
    view._rootCanvas->SetEnabled(isShow);
}

// The camera may change while it is shown.
void NowLoadingView::OnLateUpdate() {
    const UIManager* const manager = UIManager::Get();
    if (!manager || !_rootCanvas->IsEnabled()) return;
    _rootCanvas->SetCamera(manager->CurrentCamera());
    // Five above the base of the loading screen's level, which keeps the mark in front of what is
    // drawn at that base.
    _rootCanvas->sortingOrder = manager->SortOrderBase(SortOrderLevel::LoadingScreen) + 5;
}

}
