/*
 * Closes a content while keeping a picture of it, and passes header and footer requests on to the
 * frame. A picture goes from TakePicture through KeepPicture into the ThumbnailCache, under the
 * content's MenuType. The closing paths share _isCaptured, so that CloseWindow does not take a
 * second picture; InitializeBaseSystem clears it again.
 */
#include "features/menus/contents/ContentBase.h"

#include "app/session/LoadingScreenController.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/contents/ThumbnailCache.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIWindow.h"

namespace Tovanel::UI {

template <class T>
T* ContentBase::FindInFrame() const {
    // Climbs from the content's own parent, so the nearest match wins. The null after the topmost
    // screen is what lets the header and footer calls do nothing without a frame.
    for (const UIParent* screen = &GetUIParent(); screen; screen = screen->Parent())
        if (T* found = screen->FindUIBehaviour<T>()) return found;
    return nullptr;
}

FooterView* ContentBase::Footer() const { return FindInFrame<FooterView>(); }

void ContentBase::CloseWindow(const std::string& exitParam) {
    if (!_isCaptured && IsSaved() && !GetUIParent().IsClosing()) CaptureThumbnail();
    UIBehaviour::CloseWindow(exitParam);
}

void ContentBase::CaptureThumbnail() {
    // Set even if TakePicture gives null, so CloseWindow does not try again.
    _isCaptured = true;
    KeepPicture(TakePicture());
}

Routine<> ContentBase::CloseAfter(Routine<bool> saving, std::string exitParam) {
    // Before the busy overlay comes.
    const auto picture = TakePicture();
    // Set before the wait, so that the CloseWindow below takes no picture even when the save is
    // refused; the one taken above is then dropped.
    _isCaptured = true;
    if (co_await std::move(saving)) KeepPicture(picture);
    CloseWindow(exitParam);
}

std::shared_ptr<RenderTexture> ContentBase::TakePicture() const {
    // It is of the content itself, not of what covers that on the way out.
    const LoadingScreenController* const loading = LoadingScreenController::Get();
    const UIWindow* const window = GetUIParent().CurrentSubWindow();
    // A sub-window counts as a cover only if it shares the root canvas of this content's parent.
    const bool isCovered = (loading && loading->IsShowing()) ||
                           (window && &window->Canvas().Root() == &GetUIParent().Canvas().Root());
    auto* const cache = FindInFrame<ThumbnailCache>();
    return cache && !isCovered ? cache->Take() : nullptr;
}

void ContentBase::KeepPicture(std::shared_ptr<RenderTexture> picture) const {
    if (auto* cache = FindInFrame<ThumbnailCache>()) cache->Keep(MenuType(), std::move(picture));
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
