#pragma once

#include "features/menus/pages/TextViewParam.h"
#include "features/menus/pages/WebViewPopup.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// Opens the licences of what the game is made with.
class LicenseViewBuilder final : public UIBehaviour, public ITextViewParamGet {
  public:
    Routine<> Open();
    TextViewParam GetTextViewParam() override;

    FIELDS_AFTER(UIBehaviour, _licenses);

  private:
    // Each is known by the name of its file.
    std::vector<Asset<std::string>> _licenses;
};

// The buttons that the sub menu and the support menu share: the service's pages, in the game or in the
// browser.
class ServicePages final : public UIBehaviour, public IWebViewParamGet {
  public:
    WebViewParam GetWebViewParam() override { return _webViewParam; }

    void OnCreated() override;

    FIELDS_AFTER(UIBehaviour, _noticeButton, _faqButton, _termsButton, _privacyPolicyButton, _licenseButton,
                 _licenseViewBuilder);

  private:
    Routine<> OnTerms();
    Routine<> OnPrivacyPolicy();
    Routine<> OpenWebView(std::string url, int32_t captionId);

    Ref<UIButton> _noticeButton, _faqButton, _termsButton, _privacyPolicyButton, _licenseButton;
    Ref<LicenseViewBuilder> _licenseViewBuilder;

    WebViewParam _webViewParam;
};

}
