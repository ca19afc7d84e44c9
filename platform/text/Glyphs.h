#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>

#include "platform/core/Event.h"
#include "platform/text/FontFace.h"

namespace Platform {
class Texture;
}

// The pictures of all glyphs in use, on one sheet. A few are drawn at once in each frame, more of them by
// workers. Once the sheet is full a new one begins; the old one goes when the last text has let go of it.
namespace Platform::Glyphs {

enum class Kind : uint8_t {
    Plain,    // in one size
    Outline,  // the same with wider strokes, to lie behind it
    Field,    // distances from the edge, good for every size
};

struct Wish {
    const FontFace* Face = nullptr;
    uint32_t Glyph = 0;
    Kind Kind = Kind::Plain;
    GlyphForm Form{};   // of a field only the style counts
    float Outline = 0;  // how many pixels wider on each side
};

// The em of a field, and how far from the edge it reaches, in its pixels.
inline constexpr float FieldSize = 48;
inline constexpr int FieldReach = 8;

// Corners around the pen, in pixels and y up, and on the sheet. A space has no size.
struct Place {
    glm::vec2 Min{}, Max{};
    glm::vec2 TexMin{}, TexMax{};
};

// Null while a worker draws the picture; `now` does not wait for workers.
const Place* Find(const Wish& wish, bool now = false);

// The picture itself, on any thread.
GlyphPicture Draw(const Wish& wish);

// Where the places are that Find gives. It may be another one after any call of Find.
std::shared_ptr<Texture> Sheet();

// More pictures are there, or a new sheet has begun: who misses some or holds the old sheet asks again.
extern Event<> OnChanged;

void ResetForTests();

}
