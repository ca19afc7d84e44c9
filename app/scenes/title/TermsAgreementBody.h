#pragma once

#include <cstdint>

#include "platform/ui/controls/Toggle.h"
#include "ui/framework/windows/FormDialogBody.h"

namespace App {

// The body of the terms dialog: the two documents, and the box to tick before agreeing.
class TermsAgreementBody final : public Tovanel::UI::FormDialogBody {
  public:
    static constexpr int32_t AgreementButtonId = 10001;

    void OnClickTermsButton();
    void OnClickPrivacyPolicy();
    CALLS(OnClickTermsButton, OnClickPrivacyPolicy);

    void OnCreated() override;
    FIELDS(_agreementCheckBox);

  private:
    void OnSetup(const std::vector<Platform::FormatArgument>&) override {
        AllowButton(AgreementButtonId, false);
    }
    void OnChangeAgreementCheckBox(bool isOn) { AllowButton(AgreementButtonId, isOn); }

    Platform::Ref<Platform::Toggle> _agreementCheckBox;
};

}
