#pragma once

#include "platform/text/TextElement.h"

namespace Platform {

// Drawn in the very size in which it is shown: for what stands on the screen. Its tags are <color>, <size>
// and <b>.
class PlainText final : public TextElement {
  public:
    void SetFontSize(int size) { Change(_fontSize, float(size), Size); }

    // Around the letters; without alpha there is none.
    const Color& OutlineColor() const { return _outlineColor; }
    void SetOutlineColor(const Color& color) { Change(_outlineColor, color, Look); }

    FIELDS_AFTER(TextElement, _outlineColor, _outlineWidth);

  private:
    Markup Tags() const override { return Markup::Plain; }
    bool IsForPixels() const override { return true; }
    bool Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const override;

    Color _outlineColor{};
    float _outlineWidth = 2;
};

}
