#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "tools/models/kit/Numbers.h"

namespace Models {

// Rows count from the bottom, and places on it run from 0, 0 at the lower left to 1, 1.
struct Picture {
    Picture(int width, int height, vec4 color = {})
        : Width(width), Height(height), Pixels(width * height, color) {}

    vec4& operator()(int x, int y) { return Pixels[y * Width + x]; }
    const vec4& operator()(int x, int y) const { return Pixels[y * Width + x]; }
    // Between its pixels; it repeats beyond its edges.
    vec4 At(vec2 place) const;

    std::string Png() const;
    // Without alpha, and far smaller.
    std::string Jpeg() const;

    int Width, Height;
    std::vector<vec4> Pixels;
};
using SharedPicture = std::shared_ptr<const Picture>;
inline SharedPicture Share(Picture picture) { return std::make_shared<Picture>(std::move(picture)); }

// Asks for the colour at fine × fine places in each pixel.
Picture Paint(int width, int height, const std::function<vec4(vec2 at)>& color, int fine = 1);

// 1 where the distance is below 0, with a soft edge.
inline float Inside(float distance, float soft = .02f) { return glm::clamp(.5f - distance / soft, 0.f, 1.f); }
// Distances to figures.
float Ellipse(vec2 at, vec2 center, vec2 radius);
float Stroke(vec2 at, vec2 from, vec2 to);
// A line that hangs down by so much in its middle.
float Bow(vec2 at, vec2 from, vec2 to, float sag);

}
