/*
 * Wires the service buttons: two open the browser, two open a web page in a window, and one opens
 * the licence texts. The windows are opened with the component itself as the opener, and get their
 * content through GetWebViewParam or GetTextViewParam. For this reason OpenWebView fills
 * _webViewParam before it opens the window.
 */
#include "features/menus/sub/ServicePages.h"

#include <filesystem>

#include "network/http/DestinationPointInformation.h"
#include "platform/system/Apps.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

COMPONENT(LicenseViewBuilder);
COMPONENT(ServicePages);

namespace {

constexpr int32_t LicenseText = 10000006, TermsText = 10001002, PrivacyPolicyText = 10001003;

const Network::DestinationPointInformation& Guide() { return Network::DestinationPointInformation::Get(); }

}

Routine<> LicenseViewBuilder::Open() { co_await OpenWindow("TextViewPopupUI", this); }

TextViewParam LicenseViewBuilder::GetTextViewParam() {
    TextViewParam param{.Caption = UiText::Format(UiTextType::UiSubMenuText, LicenseText)};
    for (const Asset<std::string>& license : _licenses) {
        // The stem drops the folders and the last extension: "licenses/Foo.txt" is headed "Foo",
        // followed by the text and a line of dashes.
        const std::string name = std::filesystem::path(license.Address()).stem();
        param.Strings.push_back('\n' + name + '\n' + *license + "\n---");
    }
    return param;
}

void ServicePages::OnCreated() {
    // The address is looked up at the click and not at the wiring.
    Wire(_noticeButton, [] { Apps::Open(Guide().OfficialSiteUrl()); });
    Wire(_faqButton, [] { Apps::Open(Guide().ContactUrl()); });
    WireRoutine(_termsButton, Bind<&ServicePages::OnTerms>(this));
    WireRoutine(_privacyPolicyButton, Bind<&ServicePages::OnPrivacyPolicy>(this));
    WireRoutine(_licenseButton, Bind<&LicenseViewBuilder::Open>(_licenseViewBuilder.Get()));
}

Routine<> ServicePages::OnTerms() { return OpenWebView(Guide().TermsUrl(), TermsText); }

Routine<> ServicePages::OnPrivacyPolicy() {
    return OpenWebView(Guide().PrivacyPolicyUrl(), PrivacyPolicyText);
}

Routine<> ServicePages::OpenWebView(std::string url, int32_t captionId) {
    // Replaces the whole param, so nothing of the page opened before remains, and the height is
    // back at its default.
    _webViewParam = {.Url = std::move(url), .Caption = UiText::Format(UiTextType::UiSubMenuText, captionId)};
    co_await OpenWindow("WebViewPopupUI", this);
}

}
