#include "ui/widgets/Announcement.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "platform/ui/CanvasGroup.h"

namespace Tovanel::UI {

COMPONENT(Announcement);

bool Announcement::IsAnyShown() {
    return std::ranges::any_of(FindAll<Announcement>(), [](const Announcement* it) {
        return Need(it->Object().Get<CanvasGroup>()).Alpha() > 0;
    });
}

}
