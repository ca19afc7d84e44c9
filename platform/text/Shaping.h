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
    bool Bolder;  // it is to be bold, and its font has no face for that
};

// Turns characters into glyphs, in their order, with the next fonts where this one lacks a character.
// Tabs, line feeds, other controls and places of sprites have none.
// Only the units from begin to end are shaped.
void ShapeText(std::u16string_view text, int begin, int end, const Font& font, bool bold,
               std::vector<ShapedGlyph>& glyphs);

}
