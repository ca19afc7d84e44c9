#include "ui/cards/UpdateMark.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(UpdateMark);

void UpdateMark::Show(bool isUpdated, int64_t level) {
    constexpr int64_t firstLevel = 1;
    Object().SetActive(isUpdated);
    _caption->SetActive(level <= firstLevel);
    _grown->SetActive(level > firstLevel);
}

}
