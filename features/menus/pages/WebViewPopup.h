#pragma once

#include <string>

namespace Tovanel::UI {

// What the window "WebViewPopupUI" shows: the page at the URL, or else the HTML.
struct WebViewParam {
    static constexpr float MaxHeight = 1680;

    std::string Url;
    std::string HtmlString;
    std::string Caption;             // none: no bar for it
    float WindowHeight = MaxHeight;  // 0: as its template has it
    // The page has come.
    Platform::Delegate<void()> OnLoaded{};
};

// For a screen that opens it through a door.
class IWebViewParamGet {
  public:
    virtual WebViewParam GetWebViewParam() = 0;

  protected:
    ~IWebViewParamGet() = default;
};

// Above everything; nobody waits for it.
void ShowWebPage(std::string url, std::string caption = {});

}
