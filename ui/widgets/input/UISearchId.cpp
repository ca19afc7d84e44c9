/*
 * Spreads an id over the text boxes and joins it from them again for the clipboard. The boxes
 * themselves hold the id, so copying gives what they show.
 */
#include "ui/widgets/input/UISearchId.h"

#include "data/events/Notices.h"
#include "platform/scene/ComponentFields.h"
#include "platform/window/Input.h"

namespace Tovanel::UI {

COMPONENT(UISearchId);

namespace {

constexpr size_t s_groupLengths[] = {1, 4, 4, 4};
constexpr int32_t CopiedNotification = 130020000;

}

std::vector<std::string> CharacterSearchIdFunc::Split(std::string_view id) {
    std::vector<std::string> groups;
    if (id.find('-') != id.npos) {
        // Empty groups are kept: "1--2" gives "1", an empty one and "2".
        groups.emplace_back();
        for (const char c : id) {
            if (c == '-') {
                groups.emplace_back();
            } else {
                groups.back().push_back(c);
            }
        }
        return groups;
    }
    // "1234567890123" becomes "1", "2345", "6789" and "0123". A short id gives fewer groups, and
    // what follows the thirteenth character is dropped.
    for (const size_t length : s_groupLengths)
        if (!id.empty()) id.remove_prefix(groups.emplace_back(id.substr(0, length)).size());
    return groups;
}

std::string CharacterSearchIdFunc::Join(std::span<const Ref<UITextReference>> src) {
    std::string id;
    for (size_t i = 0; i < src.size(); ++i) id += (i ? "-" : "") + src[i]->Text();
    return id;
}

void UISearchId::Apply(std::string_view id) {
    std::vector<std::string> groups = CharacterSearchIdFunc::Split(id);
    // Surplus groups fall away, and missing ones clear what a former id left in their boxes.
    groups.resize(_textId.size());
    for (size_t i = 0; i < groups.size(); ++i) _textId[i]->SetText(groups[i]);
}

void UISearchId::CopyToClipboard() {
    // The profile has not come.
    if (_textId.front()->Text().empty()) return Events::NotifyNotLoaded();
    Input::SetClipboard(CharacterSearchIdFunc::Join(_textId));
    Events::SimpleNotificationEvent::Post(CopiedNotification);
}

}
