#pragma once

#include <string>
#include <vector>

namespace Platform {
class TextElement;
}

namespace Tovanel::UI {

// A text that is typed out. Each character appears where it will stay: no word that has been begun moves to
// the next line, and none moves up when another line comes.
class TypedText {
  public:
    TypedText() = default;
    // None shows nothing.
    TypedText(Platform::TextElement* element, const std::string& text);

    int Length() const { return int(_text.size()); }
    // What to show when so many 16-bit units have been typed.
    std::string First(int units) const;

  private:
    std::u16string _text;
    std::vector<size_t> _lineStarts;  // but for the first line's
};

}
