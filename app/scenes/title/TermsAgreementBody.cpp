/*
 * Lets the dialog's agree button follow the check box, which OnSetup has forbidden at first, and
 * opens either document in a web page. Addresses and titles are looked up at each click, so
 * nothing is kept between them.
 */
#include "app/scenes/title/TermsAgreementBody.h"

#include "features/menus/pages/WebViewPopup.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UiText.h"

namespace App {

using namespace Tovanel::UI;
using ::Network::DestinationPointInformation;

COMPONENT(TermsAgreementBody);

void TermsAgreementBody::OnCreated() {
    _agreementCheckBox->Changed += Bind<&TermsAgreementBody::OnChangeAgreementCheckBox>(this);
}

void TermsAgreementBody::OnClickTermsButton() {
    ShowWebPage(DestinationPointInformation::Get().TermsUrl(),
                UiText::Format(UiTextType::UiSubMenuText, 10001002));
}

void TermsAgreementBody::OnClickPrivacyPolicy() {
    ShowWebPage(DestinationPointInformation::Get().PrivacyPolicyUrl(),
                UiText::Format(UiTextType::UiSubMenuText, 10001003));
}

}
