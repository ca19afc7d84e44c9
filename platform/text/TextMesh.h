#pragma once

#include <memory>
#include <vector>

#include "platform/core/Color.h"
#include "platform/drawing/DrawList.h"
#include "platform/text/TextLayout.h"

namespace Platform {

// What a text draws, part after part, in canvas units from the element's pivot. Each character that has ink
// has four corners, in order around it.
struct TextMesh {
    struct Part {
        std::shared_ptr<Texture> Picture;
        bool IsColored = false;  // sprites and emoji: drawn plainly, whatever look the letters have
        std::vector<DrawList::Vertex> Corners{};
        std::vector<int> Characters{};  // which of the text's is the first, the second...
    };
    std::vector<Part> Parts;
    int Characters = 0;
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
