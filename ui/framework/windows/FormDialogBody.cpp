/*
 * Base for dialog bodies with a form: it lets the derived class fill itself, reports the size that
 * its layout gives, and switches the dialog's buttons.
 */
#include "ui/framework/windows/FormDialogBody.h"

#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/windows/DialogWindow.h"

namespace Tovanel::UI {

// Id, comment and height limit are ignored, so the template itself must fit. The layout runs after
// OnSetup because the dialog asks for BodySize right afterwards.
void FormDialogBody::Setup(int32_t, const std::string&,
                           const std::vector<FormatArgument>& commentFormatParameter, float) {
    OnSetup(commentFormatParameter);
    LayoutNow(Object());
}

glm::vec2 FormDialogBody::BodySize() const {
    const Rectangle& area = Need(Object().Get<Rectangle>());
    return {area.Width(), area.Height()};
}

void FormDialogBody::AllowButton(int32_t buttonId, bool allowed) {
    // Works from within OnSetup too, as the dialog makes its buttons and takes the body in before
    // Setup. Without a dialog or such a button nothing happens.
    const DialogWindow* const dialog = Object().GetAbove<DialogWindow>(Inactive::Include);
    if (DialogButton* button = dialog ? dialog->GetButton(buttonId) : nullptr)
        button->SetInteractable(allowed);
}

}
