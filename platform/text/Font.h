#pragma once

#include <memory>
#include <string>

namespace Platform {

class FontFace;

// What texts are written in. Where it lacks a character the next font steps in, at last the default one and
// the emoji behind it.
class Font {
  public:
    // For every text that names none.
    static const std::shared_ptr<Font>& Default();

    // Null when these bytes are no font.
    static std::shared_ptr<Font> FromBytes(std::string bytes);

    Font(std::shared_ptr<FontFace> regular, std::shared_ptr<FontFace> bold, std::shared_ptr<Font> next = {});

    // Whether a text shows the character itself, not a box in its place.
    bool HasGlyph(char32_t character) const;

    const FontFace& Regular() const { return *_regular; }
    // Null where there is none of its own: the strokes of the regular one are then made bolder.
    const FontFace* Bold() const { return _bold.get(); }
    // None behind the emoji.
    const Font* Next() const;

  private:
    std::shared_ptr<FontFace> _regular, _bold;
    std::shared_ptr<Font> _next;
};

}
