#pragma once

#include "platform/text/FontFace.h"

namespace Platform {

// The picture of a glyph as distances from its edge, so that it stays sharp when it is drawn larger, and
// can be given an outline or a glow: 0 is `reach` pixels outside, 255 as far inside. It is `reach` pixels
// larger on each side.
GlyphPicture DistanceField(const GlyphPicture& coverage, int reach);

// The same glyph with every stroke `width` pixels wider on each side.
GlyphPicture Widened(const GlyphPicture& coverage, float width);

}
