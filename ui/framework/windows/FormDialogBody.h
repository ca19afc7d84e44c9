#pragma once

#include "ui/framework/windows/DialogBody.h"

namespace Tovanel::UI {

// A dialog's body that is as high as its template makes it, and can hold back an answer until it is filled
// in.
class FormDialogBody : public Component, public IDialogBody {
  public:
    void Setup(int32_t, const std::string&, const std::vector<FormatArgument>& commentFormatParameter,
               float) final;
    glm::vec2 BodySize() const final;

  protected:
    virtual void OnSetup(const std::vector<FormatArgument>& commentFormatParameter) = 0;
    // Switches a button of the dialog around it.
    void AllowButton(int32_t buttonId, bool allowed);
};

}
