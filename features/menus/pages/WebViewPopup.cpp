/*
 * Shows a web page or a piece of HTML in a modal window. An opener either offers its WebViewParam
 * through IWebViewParamGet, which WebViewTransition pairs with SetWebViewParam, or calls
 * ShowWebPage, which sends the param along with the request. SetWebViewParam then sets caption and
 * height, starts the load and fades the view in, without waiting for the page.
 */
#include "features/menus/pages/WebViewPopup.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/WebView.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

namespace {

constexpr double FadeDuration = 0.4;

// The receiving end of WebViewTransition. The destructor is protected and not virtual, so nobody
// can delete a window through this interface.
class IWebViewParamSet {
  public:
    virtual void SetWebViewParam(const WebViewParam& param) = 0;

  protected:
    ~IWebViewParamSet() = default;
};

class WebViewPopupMainState final : public ModalWindowViewBase,
                                    public ICloseTriggerReceiver,
                                    public IWebViewParamSet {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        // Lets the web view's own wish to close take the window with it, for as long as this
        // component lives.
        _webView->ShouldClose = WhileAlive(*this, [this] {
            CloseWindow();
            return true;
        });
    }

    void SetWebViewParam(const WebViewParam& param) override {
        _captionText->SetText(param.Caption);
        _captionBase->SetActive(!param.Caption.empty());
        if (param.WindowHeight > 0) _panel->SetHeight(std::min(param.WindowHeight, WebViewParam::MaxHeight));
        // Joined before the load starts, so that even a page that comes at once is reported.
        if (param.OnLoaded) _webView->Loaded += param.OnLoaded;
        // The URL goes before the HTML, which is used when there is no URL.
        if (param.Url.empty()) {
            _webView->LoadHtml(param.HtmlString, "");
            Log::Info("WebViewPopup LoadHTMLString : " + param.HtmlString);
        } else {
            _webView->Load(param.Url);
            Log::Info("WebViewPopup Load : " + param.Url);
        }
        _webView->Show(FadeDuration);
        _isInitialized = true;
    }

    FIELDS_AFTER(ModalWindowViewBase, _panel, _captionBase, _captionText, _webView);

  private:
    Ref<Rectangle> _panel;
    Ref<SceneObject> _captionBase;
    Ref<UITextReference> _captionText;
    Ref<WebView> _webView;
    bool _isInitialized = false;
};

struct WebViewTransition final
    : OrderTransition<&IWebViewParamGet::GetWebViewParam, &IWebViewParamSet::SetWebViewParam> {};

COMPONENT(WebViewPopupMainState);
COMPONENT(WebViewTransition);

}

void ShowWebPage(std::string url, std::string caption) {
    ShowWindow("WebViewPopupUI", nullptr, WebViewParam{.Url = std::move(url), .Caption = std::move(caption)});
}

}
