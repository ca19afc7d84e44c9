#pragma once

#include <memory>

#include "features/account/AccountRules.h"
#include "ui/framework/windows/FormDialogBody.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

// Asks for the month of birth before the first purchase.
class InputAgeBody final : public FormDialogBody {
  public:
    // The last input that was valid. It outlives the dialog.
    const std::shared_ptr<BirthMonth> Result = std::make_shared<BirthMonth>();

    void OnCreated() override;
    FIELDS(_yearInputField, _monthInputField);

  private:
    void OnSetup(const std::vector<FormatArgument>&) override { Validate(); }
    void Validate();

    Ref<Utility::InputField> _yearInputField, _monthInputField;
};

}
