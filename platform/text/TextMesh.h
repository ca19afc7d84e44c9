#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/core/Color.h"
#include "platform/drawing/DrawList.h"
#include "platform/text/TextLayout.h"

namespace Platform {

// What a text draws: four corners for each character that has ink, in order around it, in canvas units from
// the element's pivot.
struct TextMesh {
    std::shared_ptr<Texture> Sheet;
    std::vector<DrawList::Vertex> Corners;

    // Sprites among the letters, to be drawn as plain pictures.
    struct Inset {
        std::shared_ptr<Texture> Picture;
        std::array<DrawList::Vertex, 4> Corners;
    };
    std::vector<Inset> Insets;
};

struct PlainInk {
    Platform::Color Color{1, 1, 1, 1};
    // Around the letters, below all of them. Without alpha there is none.
    Platform::Color Outline{};
    float OutlineWidth = 2;  // canvas units
};

// False while glyphs are still being drawn: the mesh then stays as it was. `now` does not wait.
bool MakePlainMesh(const TextLayout& layout, const PlainInk& ink, float scale, TextMesh& mesh,
                   bool now = false);

// For materials of the shader "UI/DistanceField".
bool MakeFieldMesh(const TextLayout& layout, const Color& color, const SpriteSheet* sprites, float scale,
                   TextMesh& mesh, bool now = false);

}
