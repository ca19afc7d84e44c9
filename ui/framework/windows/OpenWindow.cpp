/*
 * Opens solo windows by key or by door, either waiting for what they close with or not waiting at
 * all.
 */
#include "ui/framework/windows/OpenWindow.h"

#include "platform/core/Waits.h"
#include "ui/framework/windows/SoloWindowView.h"

namespace Tovanel::UI {

namespace {

Routine<WindowExit> OpenAndWait(Ref<SoloWindowView> view, Ref<Component> source, std::any order) {
    if (!view) co_return WindowExit();
    // Shared with the callback, since the window may outlive this routine and still write its exit
    // when it closes.
    const auto exit = std::make_shared<WindowExit>();
    view->Open(true, source.Get(), std::move(order), [exit](const WindowExit& closed) { *exit = closed; });
    // Waits for the view to be gone rather than for the callback, so a window destroyed without
    // closing ends the wait too, with an empty exit.
    co_await Until([&] { return !view; });
    co_return std::move(*exit);
}

}

Routine<WindowExit> OpenWindow(std::string key, Ref<Component> source, std::any order) {
    co_return co_await OpenAndWait(SoloWindowView::Instantiate(key), source, std::move(order));
}

Routine<WindowExit> OpenWindow(Door door, Ref<Component> source, std::any order) {
    co_return co_await OpenAndWait(SoloWindowView::Instantiate(door), source, std::move(order));
}

void ShowWindow(const std::string& key, Component* source, std::any order) {
    if (SoloWindowView* view = SoloWindowView::Instantiate(key)) view->Open(true, source, std::move(order));
}

}
