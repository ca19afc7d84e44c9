/*
 * Fills a modal window with a caption and a column of texts. TextViewTransition pairs the opener's
 * GetTextViewParam with SetTextViewParam, which either adds the given strings at once or starts
 * TextLoadRoutine to fetch a single text from a URL. On both ways IsInitialized turns true after
 * the texts are in place.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/menus/pages/TextViewParam.h"
#include "platform/scene/Template.h"
#include "platform/system/Web.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

namespace {

constexpr float MaxHeight = 1680;

// Shows texts below each other, or the one that it fetches.
class TextViewPopupMainState final : public ModalWindowViewBase,
                                     public ICloseTriggerReceiver,
                                     public ITextViewParamSet {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void SetTextViewParam(const TextViewParam& param) override {
        _captionText->SetText(param.Caption);
        _captionBase->SetActive(!param.Caption.empty());
        // A height of 0 or less leaves the panel as it is; 2000 is cut to 1680.
        if (param.WindowHeight > 0) _panel->SetHeight(std::min(param.WindowHeight, MaxHeight));
        // A URL wins: the strings are then not looked at, and the window stays uninitialized until
        // the routine is through.
        if (!param.Url.empty()) {
            Start(TextLoadRoutine(param.Url));
            return;
        }
        for (const std::string& text : param.Strings) ApplyText(text);
        _isInitialized = true;
    }

    FIELDS_AFTER(ModalWindowViewBase, _panel, _captionBase, _captionText, _textContent, _textViewTemplate);

  private:
    // The URL comes by value, since the routine runs on after SetTextViewParam has returned and
    // the param may be gone.
    Routine<> TextLoadRoutine(std::string url) {
        const Waiting waiting;
        const WebCall call = Web::Send({.Url = std::move(url)});
        co_await call;
        const bool hasCome = call.Error().empty();
        // After a failed load an empty text is added and the window still counts as initialized,
        // so that its opening does not hang on the answer.
        if (!hasCome) Events::NotifyNotLoaded();
        ApplyText(hasCome ? std::string(call.Text()) : std::string());
        _isInitialized = true;
    }

    void ApplyText(const std::string& text) {
        Instantiate(_textViewTemplate, _textContent.Get())->SetText(text);
    }

    Ref<Rectangle> _panel;
    Ref<SceneObject> _captionBase, _textContent;
    Ref<UITextReference> _captionText;
    Asset<UITextReference> _textViewTemplate;
    bool _isInitialized = false;
};

struct TextViewTransition final : OrderTransition<&ITextViewParamGet::GetTextViewParam,
                                                  &ITextViewParamSet::SetTextViewParam, HandOver::Last> {};

COMPONENT(TextViewPopupMainState);
COMPONENT(TextViewTransition);

}

}
