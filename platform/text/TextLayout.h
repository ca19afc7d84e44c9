#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Enum.h"
#include "platform/text/Font.h"
#include "platform/text/Markup.h"
#include "platform/text/TextAnchor.h"

namespace Platform {

class SpriteSheet;

ENUM(FontStyle, (Normal, 0), (Bold, 1), (Italic, 2), (BoldItalic, 3));

// How a text element lays out what it shows. Lengths are canvas units.
struct TextSettings {
    std::shared_ptr<Platform::Font> Font{};  // none: the default
    float FontSize = 24;
    FontStyle Style = FontStyle::Normal;
    float LineSpacing = 1;  // times the font's own line height
    float CharacterSpacing = 0;
    TextAnchor Anchor = TextAnchor::UpperLeft;
    glm::vec2 Pivot{0, 1};  // where in the element its origin is: 0, 0 is the lower left corner
    bool Wrap = true;       // else lines run over the element's sides
    bool Phrases = true;    // lines end with a phrase where they can, else where they are full
    bool Outside = false;   // lines below the element's lower edge count as visible
    Platform::Markup Markup = Platform::Markup::Off;
    std::shared_ptr<SpriteSheet> Sprites{};
    float Scale = 1;  // pixels in a canvas unit
};

// Top is the upper edge, y up; the next line begins at Top - Height. Leading is the part of Height that only
// separates the two.
struct TextLine {
    int First = 0;
    float Top = 0, Height = 0, Leading = 0;
};

// X is the caret's place before the character.
struct TextCharacter {
    float X = 0, Width = 0;
};

// A glyph to draw: the pen on the baseline.
struct TextGlyph {
    const FontFace* Face = nullptr;  // null for a sprite
    uint32_t Glyph = 0;              // or the sprite's number in its sheet
    int Character = 0;
    glm::vec2 Pen{};                       // of a sprite its lower left corner
    float Size = 0;                        // of a sprite its height
    bool Bolder = false, Slanted = false;  // what the face lacks
    bool HasColor = false;                 // else it takes the colour of the whole text
    Platform::Color Color{};
};

// A text laid out and measured without drawing. All values are pixels from the element's pivot, y up: divide
// by Scale for canvas units. Characters are 16-bit units of the text, tags among them.
class TextLayout {
  public:
    // A width or height of 0 bounds nothing.
    static TextLayout Make(std::string_view text, const TextSettings& settings, glm::vec2 size);
    static TextLayout Make(std::u16string_view text, const TextSettings& settings, glm::vec2 size);
    // What is too long for the size shrinks a little, and then ends in "…". It still prefers the room for
    // all.
    static TextLayout MakeFitting(std::string_view text, TextSettings settings, glm::vec2 size);

    std::vector<TextLine> Lines;  // never empty
    // One for each unit. Of a pair, or of several that form one sign, the first has the width.
    std::vector<TextCharacter> Characters;
    std::vector<TextGlyph> Glyphs;  // of the visible characters
    int VisibleCharacters = 0;
    float PreferredWidth = 0;   // of the longest line when none is wrapped
    float PreferredHeight = 0;  // wrapped at the given width; an empty text is one line high

    float EndX = 0;  // the caret's place behind the last character

    float CaretX(int character) const;
    int LineOf(int character) const;
};

}
