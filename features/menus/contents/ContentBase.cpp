#include "features/menus/contents/ContentBase.h"

#include "app/session/LoadingScreenController.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/contents/ThumbnailCache.h"

namespace Tovanel::UI {

template <class T>
T* ContentBase::FindInFrame() const {
    for (const UIParent* screen = &GetUIParent(); screen; screen = screen->Parent())
        if (T* found = screen->FindUIBehaviour<T>()) return found;
    return nullptr;
}

FooterView* ContentBase::Footer() const { return FindInFrame<FooterView>(); }

void ContentBase::CloseWindow(const std::string& exitParam) {
    if (!_isCaptured && !GetUIParent().IsClosing()) Capture();
    UIBehaviour::CloseWindow(exitParam);
}

void ContentBase::CaptureThumbnail() {
    _isCaptured = true;
    Capture();
}

void ContentBase::Capture() const {
    // The picture is of the content itself, not of what covers it on the way out.
    const LoadingScreenController* const loading = LoadingScreenController::Get();
    if ((loading && loading->IsShowing()) || GetUIParent().CurrentSubWindow()) return;
    if (auto* cache = FindInFrame<ThumbnailCache>()) cache->Capture(MenuType());
}

void ContentBase::SetCaption(const Caption& caption) {
    if (auto* header = FindInFrame<HeaderView>()) header->SetCaption(caption);
}

void ContentBase::ShowHeader() {
    if (auto* header = FindInFrame<HeaderView>()) header->Show();
}

void ContentBase::HideHeader() {
    if (auto* header = FindInFrame<HeaderView>()) header->Hide();
}

void ContentBase::ShowFooter(bool offersMainMenu) {
    if (FooterView* footer = Footer()) footer->Show(offersMainMenu);
}

void ContentBase::HideFooter() {
    if (FooterView* footer = Footer()) footer->Hide();
}

void ContentBase::PushExitButton(ExitButtonType type) {
    if (FooterView* footer = Footer()) footer->PushExitButton(type);
}

void ContentBase::PopExitButton() {
    if (FooterView* footer = Footer()) footer->PopExitButton();
}

}
