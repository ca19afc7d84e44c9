#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/text/Font.h"

namespace Platform {

// A glyph of one or more units of a text. Lengths are ems.
struct ShapedGlyph {
    const FontFace* Face;
    uint32_t Glyph;
    int Unit;    // the first
    float X, Y;  // from the pen
    float Advance;
};

// Turns characters into glyphs, in their order, with the default font where this one lacks a character.
// Tabs, line feeds, other controls and places of sprites have none.
void ShapeText(std::u16string_view text, const Font& font, bool bold, std::vector<ShapedGlyph>& glyphs);

}
