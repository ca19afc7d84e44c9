#pragma once

#include <any>
#include <string>

#include "platform/scene/Component.h"
#include "ui/framework/graph/Door.h"

namespace Tovanel::UI {

using namespace Platform;

// What a window has closed with. It is empty where the window could not be made, or was destroyed.
struct WindowExit {
    std::string Param;
    std::any Held;

    // Null for another type; an id is an int64_t.
    template <class T>
    const T* Value() const {
        return std::any_cast<T>(&Held);
    }
};

// Opens a window above everything and waits until it has closed:
//
//     const WindowExit exit = co_await OpenWindow("PartyDescriptionUI", this, order);
//
// The window's edge takes the order, or asks the source for one. The window stays when the routine ends
// first.
Routine<WindowExit> OpenWindow(std::string key, Ref<Component> source = {}, std::any order = {});
// Opens a window that has no key: its opener holds the door as a field.
Routine<WindowExit> OpenWindow(Door door, Ref<Component> source = {}, std::any order = {});

// For an opener that does not wait.
void ShowWindow(const std::string& key, Component* source = nullptr, std::any order = {});

}
