/*
 * Shortens a text to its box and opens a window with the whole of it on a click. _whole keeps the
 * full text and _shown what was last written to the element; DoEllipsis derives the second from
 * the first whenever the text or the box size changes. The window takes its text, font size and
 * width from GetTextDescriptionOrder and counts as initialized once it has them.
 */
#include "features/items/details/EllipsisText.h"

#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionWindow.h"
#include "platform/core/Text.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

COMPONENT(EllipsisText);

void EllipsisText::OnCreated() {
    Text().OnLayoutDirty += Bind<&EllipsisText::OnTextChanged>(this);
    WireRoutine(*this, _buttonAllTextView, Bind<&EllipsisText::OnClickAllTextButton>(this));
    SetTextWithEllipsis(Text().Text());
}

void EllipsisText::SetTextWithEllipsis(std::string text) {
    _whole = std::move(text);
    DoEllipsis();
}

// The text is set before the window is first laid out, and nobody is told of a first size.
void EllipsisText::OnLateUpdate() {
    if (Text().GetRectangle().Size() != _fittedSize) DoEllipsis();
}

void EllipsisText::OnTextChanged() {
    // Text equal to _shown is this component's own writing. Taking it as new would replace _whole
    // with the cut version.
    if (Text().Text() != _shown) SetTextWithEllipsis(Text().Text());
}

void EllipsisText::DoEllipsis() {
    _fittedSize = Text().GetRectangle().Size();
    const int visible = TextLayout::Make(_whole, Text().Settings(), _fittedSize).VisibleCharacters;
    const bool isCut = visible < Utf16Length(_whole);
    const std::string marker = DescriptionTextReference::EllipsisMark();
    // Room for the marker comes out of the visible part: 20 visible units and a marker of 1 leave
    // 19. A box smaller than the marker shows the marker alone. _shown is set before SetText so
    // that OnTextChanged can recognise it.
    _shown =
        isCut ? std::string(CutUtf16(_whole, std::max(visible - Utf16Length(marker), 0))) + marker : _whole;
    Text().SetText(_shown);
    _buttonAllTextView->Object().SetActive(isCut);
}

TextDescriptionOrder EllipsisText::GetTextDescriptionOrder() {
    return {_whole, Text().FontSize(), Text().GetRectangle().Width()};
}

Routine<> EllipsisText::OnClickAllTextButton() { co_await OpenWindow("TextDescriptionUI", this); }

namespace {

class TextDescriptionWindow final : public ModalWindowViewBase,
                                    public ICloseTriggerReceiver,
                                    public ITextDescriptionOrderSet {
  public:
    void SetTextDescriptionOrder(const TextDescriptionOrder& order) override {
        _descriptionText->SetText(order.Text);
        _descriptionText->SetFontSize(order.FontSize);
        _body->SetWidth(order.WindowWidth + Margins);
        LayoutNow(Object());
        _isInitialized = true;
    }
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _descriptionText, _body);

  private:
    static constexpr float Margins = 80;

    Ref<UITextReference> _descriptionText;
    Ref<Rectangle> _body;
    bool _isInitialized = false;
};
COMPONENT(TextDescriptionWindow);

}

}
