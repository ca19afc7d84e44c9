/*
 * Keeps a static list of the announcements that are enabled, so that others can ask whether one is
 * seen without a search through the scene. Being in the list isn't enough: the alpha is read anew
 * at each question.
 */
#include "ui/widgets/Announcement.h"

#include <algorithm>
#include <vector>

#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasGroup.h"

namespace Tovanel::UI {

COMPONENT(Announcement);

namespace {

// Those that are on; some have faded out.
std::vector<const Announcement*> s_announcements;

}

void Announcement::OnEnabled() { s_announcements.push_back(this); }
void Announcement::OnDisabled() { std::erase(s_announcements, this); }

// Any alpha above 0 counts, so one that is still fading is shown.
bool Announcement::IsShown() const { return Need(Object().Get<CanvasGroup>()).Alpha() > 0; }

bool Announcement::IsAnyShown() { return std::ranges::any_of(s_announcements, &Announcement::IsShown); }

bool Announcement::IsAnyInTheBannersPlace() {
    return std::ranges::any_of(
        s_announcements, [](const Announcement* it) { return it->_takesTheBannersPlace && it->IsShown(); });
}

}
