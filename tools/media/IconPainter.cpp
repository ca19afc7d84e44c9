/*
 * Turns masks of coverage into pictures with four bytes a pixel. PaintFlat writes one ink with the
 * mask as its alpha. PaintIcon builds a pixel from the bottom up: plate, shadow, dark outline,
 * then the lit shape. PaintSticker starts from PaintIcon's result and adds white rims and words.
 * While a pixel is being built its colour is already multiplied by its alpha, as Lay needs, and
 * Store divides that out again. A larger y is higher up, which decides where light and shadow
 * fall.
 */
#include "tools/media/IconPainter.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace Media {

using namespace Platform;

namespace {

// Three box blurs are nearly a Gaussian.
Coverage Blurred(Coverage shape, int radius) {
    const int size = shape.Size;
    Coverage next(size);
    // Six passes are three blurs each way, and an even number leaves the picture the right way
    // round.
    for (int pass = 0; pass < 6; ++pass) {
        for (int line = 0; line < size; ++line) {
            // Each pass turns the picture, so that rows and columns take turns.
            float sum = 0;
            const auto at = [&](int i) { return i < 0 || i >= size ? 0 : shape.At(i, line); };
            // The sum slides along the line, so the work per pixel does not grow with the radius.
            // With radius 1 it starts with places -1 and 0, gains place 1, is divided by 3 and
            // loses place -1. Places outside count as zero, so a shape fades at the border.
            for (int i = -radius; i < radius; ++i) sum += at(i);
            for (int i = 0; i < size; ++i) {
                sum += at(i + radius);
                next.At(line, i) = sum / float(2 * radius + 1);
                sum -= at(i - radius);
            }
        }
        std::swap(shape, next);
    }
    return shape;
}

// Colours with their part of the pixel already in them.
void Lay(glm::vec4& under, const glm::vec3& color, float part) {
    under = under * (1 - part) + glm::vec4(color, 1) * part;
}

void Store(Picture& picture, int x, int y, const glm::vec4& pixel) {
    uint8_t* const to = &picture.Bytes[(size_t(y) * picture.Width + x) * 4];
    // The floor keeps an empty pixel from dividing by zero. Half-covered white, 0.5 in all four
    // parts, is stored as 255, 255, 255, 128.
    const float part = std::max(pixel.a, 1e-4f);
    for (int i = 0; i < 3; ++i) to[i] = uint8_t(std::clamp(pixel[i] / part, 0.0f, 1.0f) * 255 + 0.5f);
    to[3] = uint8_t(std::clamp(pixel.a, 0.0f, 1.0f) * 255 + 0.5f);
}

float Smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// How far a point lies outside a square with round corners.
float OutsidePlate(glm::vec2 fromMiddle, float half, float radius) {
    // The result is negative inside. With half 10 and radius 2, a point 13 to the right has beyond
    // 5 and -8, which gives 5 - 2 = 3; the middle gives -8 - 2 = -10.
    const glm::vec2 beyond = glm::abs(fromMiddle) - (half - radius);
    return glm::length(glm::max(beyond, glm::vec2(0))) + std::min(std::max(beyond.x, beyond.y), 0.0f) -
           radius;
}

}

Picture PaintFlat(const Coverage& shape, Color ink) {
    Picture picture{shape.Size, shape.Size, PixelFormat::Rgba, {}};
    // Uncovered pixels keep the ink's colour and lose just their alpha, so scaling the picture
    // brings no dark fringe. Values must lie within 0 and 1, as nothing clamps them here.
    for (const float covered : shape.Values) {
        for (const float part : {ink.r, ink.g, ink.b, covered})
            picture.Bytes.push_back(uint8_t(part * 255 + 0.5f));
    }
    return picture;
}

Picture PaintIcon(const Coverage& shape, Color ink, std::optional<Color> plate) {
    const int size = shape.Size;
    const float whole = float(size), unit = whole / 128;
    // At 256 pixels unit is 2 and the radii are 2 and 6. At 64 the first would fall to 0, so the
    // floor of 1 keeps the outline.
    const Coverage soft = Blurred(shape, std::max(int(unit * 1.2f), 1));
    const Coverage shadow = Blurred(shape, std::max(int(unit * 3), 1));
    const glm::vec3 inkColor(ink.r, ink.g, ink.b);
    const glm::vec3 plateColor = plate ? glm::vec3(plate->r, plate->g, plate->b) : inkColor * 0.3f;
    const glm::vec3 dark = plateColor * 0.25f;

    Picture picture{size, size, PixelFormat::Rgba, std::vector<uint8_t>(size_t(size) * size * 4)};
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const float height = (float(y) + 0.5f) / whole;
            const glm::vec2 fromMiddle = glm::vec2(float(x) + 0.5f, float(y) + 0.5f) - whole / 2;
            glm::vec4 pixel(0);
            if (plate) {
                const float outside = OutsidePlate(fromMiddle, whole / 2 - unit, 18 * unit);
                const float glow =
                    1 - Smooth(0, whole * 0.62f, glm::length(fromMiddle - glm::vec2(0, 16 * unit)));
                const glm::vec3 ground =
                    glm::mix(plateColor * 0.55f, plateColor * 1.15f + 0.05f, height) + glow * 0.22f;
                // Three plates lie on each other, each further in, so what shows is a dark rim 2
                // units wide, a pale one of 2.5 and then the ground. Taking the distance from 0.5
                // softens an edge over one pixel: right on it, half is covered.
                Lay(pixel, dark, std::clamp(0.5f - outside, 0.0f, 1.0f));
                Lay(pixel, glm::mix(plateColor, glm::vec3(1), 0.2f + 0.5f * height),
                    std::clamp(0.5f - outside - 2 * unit, 0.0f, 1.0f));
                Lay(pixel, ground, std::clamp(0.5f - outside - 4.5f * unit, 0.0f, 1.0f));
            }
            // Looking 3 units higher lets the shadow fall downwards; near the top the last row
            // stands in.
            const int above = std::min(y + int(3 * unit), size - 1);
            Lay(pixel, dark, 0.6f * shadow.At(x, above) * (plate ? 1.0f : 0.8f));
            Lay(pixel, dark, Smooth(0.04f, 0.3f, soft.At(x, y)));

            // The blurred edge is a slope: what rises towards the upper left catches the light.
            const auto softAt = [&](int dx, int dy) {
                return soft.At(std::clamp(x + dx, 0, size - 1), std::clamp(y + dy, 0, size - 1));
            };
            const int step = std::max(int(unit), 1);
            // At a left edge the blur grows to the right, at an upper edge it shrinks upwards:
            // both make light positive. Flat places give 0 and keep their colour.
            const float light = (softAt(step, 0) - softAt(-step, 0)) - (softAt(0, step) - softAt(0, -step));
            glm::vec3 surface = glm::mix(inkColor * 0.72f, glm::mix(inkColor, glm::vec3(1), 0.35f), height);
            surface = light > 0 ? glm::mix(surface, glm::vec3(1), std::min(light * 0.8f, 0.8f))
                                : surface * (1 + std::max(light, -1.0f) * 0.55f);
            Lay(pixel, surface, shape.At(x, y));

            Store(picture, x, y, pixel);
        }
    }
    return picture;
}

Picture PaintSticker(const Coverage& shape, Color ink, const Coverage& words) {
    // The words must be as large as the shape, as both are read at the same x and y.
    const int size = shape.Size, rim = std::max(size / 64, 1);
    Picture picture = PaintIcon(shape, ink, std::nullopt);
    const Coverage aroundShape = Blurred(shape, rim * 3 / 2), aroundWords = Blurred(words, rim);
    const glm::vec3 white(1), inkColor(ink.r, ink.g, ink.b);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const uint8_t* const bytes = &picture.Bytes[(size_t(y) * size + x) * 4];
            // Taken before Store writes over the same bytes. The colour is free of its alpha here,
            // and Lay multiplies it in again.
            const glm::vec4 icon = glm::vec4(bytes[0], bytes[1], bytes[2], bytes[3]) / 255.0f;
            glm::vec4 pixel(0);
            // Such low bounds make nearly the whole blur solid white, so the rim is firm and
            // stands out beyond the shape.
            Lay(pixel, white, Smooth(0.02f, 0.05f, aroundShape.At(x, y)));
            Lay(pixel, glm::vec3(icon), icon.a);
            Lay(pixel, white, Smooth(0.01f, 0.04f, aroundWords.At(x, y)));
            Lay(pixel, inkColor * inkColor * 0.5f, words.At(x, y));
            Store(picture, x, y, pixel);
        }
    }
    return picture;
}

}
