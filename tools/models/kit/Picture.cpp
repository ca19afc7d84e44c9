/*
 * Reads pictures that repeat in both directions, paints them from a function of the place, and
 * measures distances to simple shapes. Paint averages several samples a pixel, which smooths
 * edges.
 */
#include "tools/models/kit/Picture.h"

#include <algorithm>

namespace Models {

vec4 Picture::At(vec2 place) const {
    // Far from zero, cutting a number off rounds it down.
    const vec2 shifted = place + 256.f - vec2(glm::ivec2(place + 256.f)),
               at = shifted * vec2(Width, Height) + .5f;
    // With a Width of 4, a place at x = 0 gives .5 here, so the last and the first pixel mix half
    // and half across the seam.
    const glm::ivec2 next = at;
    const vec2 part = at - vec2(next);
    const int x = next.x ? next.x - 1 : Width - 1, right = next.x < Width ? next.x : 0;
    const int y = next.y ? next.y - 1 : Height - 1, above = next.y < Height ? next.y : 0;
    const Picture& pixel = *this;
    return mix(mix(pixel(x, y), pixel(right, y), part.x), mix(pixel(x, above), pixel(right, above), part.x),
               part.y);
}

Picture Paint(int width, int height, const std::function<vec4(vec2)>& color, int fine) {
    Picture picture(width, height);
    for (int y = 0; y < height * fine; ++y)
        for (int x = 0; x < width * fine; ++x)
            picture(x / fine, y / fine) +=
                color((vec2(x, y) + .5f) / vec2(width * fine, height * fine)) / float(fine * fine);
    return picture;
}

float Ellipse(vec2 at, vec2 center, vec2 radius) {
    // Negative inside and zero on the edge; a true distance only for circles.
    return (length((at - center) / radius) - 1) * std::min(radius.x, radius.y);
}

float Stroke(vec2 at, vec2 from, vec2 to) {
    const vec2 way = to - from;
    return distance(at, from + way * std::clamp(dot(at - from, way) / dot(way, way), 0.f, 1.f));
}

float Bow(vec2 at, vec2 from, vec2 to, float sag) {
    constexpr int steps = 8;
    // The factor 4 * part * (1 - part) is 1 in the middle, where the bow hangs lowest by sag, and
    // 0 at both ends.
    const auto point = [&](float part) { return mix(from, to, part) - vec2(0, sag * 4 * part * (1 - part)); };
    float nearest = 10;
    for (float i = 0; i < steps; ++i)
        nearest = std::min(nearest, Stroke(at, point(i / steps), point((i + 1) / steps)));
    return nearest;
}

}
