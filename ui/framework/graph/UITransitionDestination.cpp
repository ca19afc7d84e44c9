/*
 * Splits an edge's text at its first '>', whether it comes from code or JSON.
 */
#include "ui/framework/graph/UITransitionDestination.h"

#include "platform/system/Json.h"

namespace Tovanel::UI {

UITransitionDestination::UITransitionDestination(std::string_view text) {
    const size_t arrow = text.find('>');
    if (arrow != text.npos) From = text.substr(0, arrow);
    // Without an arrow, npos + 1 wraps to 0: "Select" goes whole into To.
    To = text.substr(arrow + 1);
}

bool ReadJson(const Platform::JsonValue& from, UITransitionDestination& to) {
    std::string text;
    if (!from.Get(text)) return false;
    to = UITransitionDestination(text);
    return true;
}

}
