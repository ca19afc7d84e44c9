/*
 * Gives the beginning of a text with its line breaks fixed in advance, so words do not jump lines
 * while being typed. The constructor lays out the whole text once and First reuses those line
 * starts.
 */
#include "ui/widgets/TypedText.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

TypedText::TypedText(TextElement* element, const std::string& text) : _text(ToUtf16(text)) {
    if (!element) return;
    const TextLayout layout =
        TextLayout::Make(_text, element->Settings(), {element->GetRectangle().Width(), 0});
    // Begins at 1 because the first line needs no break before it.
    for (size_t line = 1; line < layout.Lines.size(); ++line)
        _lineStarts.push_back(size_t(layout.Lines[line].First));
}

std::string TypedText::First(int units) const {
    if (units >= Length()) return ToUtf8(_text);
    // Of a pair both or none.
    const size_t typed = ToUtf16(CutUtf16(ToUtf8(_text), units)).size();
    std::u16string shown;
    size_t from = 0;
    for (const size_t start : _lineStarts) {
        const size_t end = std::min(start, typed);
        shown.append(_text, from, end - from);
        from = end;
        // Lines not reached yet still get a break, which keeps the line count steady. For "ab cd"
        // breaking at 3, one unit gives "a" and a break; four give "ab ", a break and "c". A break
        // already in the text is not doubled.
        if (start > typed || _text[start - 1] != u'\n') shown += u'\n';
    }
    return ToUtf8(shown.append(_text, from, typed - from));
}

}
