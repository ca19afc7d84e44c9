/*
 * Shows the mark for any update but None, with only the picture that belongs to that update.
 */
#include "ui/cards/UpdateMark.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(UpdateMark);

void UpdateMark::Show(ItemUpdate update) {
    Object().SetActive(update != ItemUpdate::None);
    _caption->SetActive(update == ItemUpdate::New);
    _grown->SetActive(update == ItemUpdate::Grown);
}

}
