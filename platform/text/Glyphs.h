#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>

#include "platform/core/Event.h"
#include "platform/text/FontFace.h"

namespace Platform {
class Texture;
}

// The pictures of all glyphs in use. They share textures, the pages; the page that has not been asked for
// longest is used anew once no text holds it. A few pictures are drawn at once in each frame, more of them by
// workers.
namespace Platform::Glyphs {

enum class Kind : uint8_t {
    Plain,    // in one size
    Outline,  // the same with wider strokes, to lie behind it
    Field,    // distances from the edge, good for every size
};

// Of a coloured face there are plain pictures only.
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

// Corners around the pen, in pixels and y up, and on the page. A space has no page.
struct Place {
    glm::vec2 Min{}, Max{};
    glm::vec2 TexMin{}, TexMax{};
    int Page = -1;
};

// Null while a worker draws the picture; `now` does not wait for workers. Good until the next call, and as
// long as the page is held.
const Place* Find(const Wish& wish, bool now = false);
std::shared_ptr<Texture> Page(int number);

// More pictures are there: who misses some asks again.
extern Event<> OnArrived;

// The picture itself, on any thread.
GlyphPicture Draw(const Wish& wish);

void ResetForTests();

}
