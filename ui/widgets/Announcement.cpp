#include "ui/widgets/Announcement.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "platform/ui/CanvasGroup.h"

namespace Tovanel::UI {

COMPONENT(Announcement);

bool Announcement::IsShown() const { return Need(Object().Get<CanvasGroup>()).Alpha() > 0; }

bool Announcement::IsAnyShown() {
    return std::ranges::any_of(FindAll<Announcement>(), &Announcement::IsShown);
}

bool Announcement::IsAnyInTheBannersPlace() {
    return std::ranges::any_of(FindAll<Announcement>(), [](const Announcement* it) {
        return it->_takesTheBannersPlace && it->IsShown();
    });
}

}
