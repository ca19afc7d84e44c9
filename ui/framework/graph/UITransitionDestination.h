#pragma once

#include <string>
#include <string_view>

namespace Platform {
class JsonValue;
}

namespace Tovanel::UI {

// Names an edge of a screen's graph. In a template "Select" leads from the current node to the node or door
// of that name, "Edit>Select" from the node that is given. Left out, it leads nowhere.
struct UITransitionDestination {
    UITransitionDestination() = default;
    UITransitionDestination(std::string_view text);
    UITransitionDestination(const char* text) : UITransitionDestination(std::string_view(text)) {}

    explicit operator bool() const { return !To.empty(); }

    std::string From, To;
};

bool ReadJson(const Platform::JsonValue& from, UITransitionDestination& to);

}
