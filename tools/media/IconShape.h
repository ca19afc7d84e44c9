#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Media {

// How much of each pixel of a square a shape covers, 0 to 1, rows from the bottom.
struct Coverage {
    explicit Coverage(int size) : Size(size), Values(size_t(size) * size) {}

    float& At(int x, int y) { return Values[size_t(y) * Size + x]; }
    float At(int x, int y) const { return Values[size_t(y) * Size + x]; }

    int Size;
    std::vector<float> Values;
};

// Fills the path of an SVG picture, as large as fits between the margins. Throws where it is no path.
Coverage FillPath(std::string_view path, int size, float margin);

// A single character, for what has no picture.
Coverage FillLetter(char32_t letter, int size, float margin);

// A line of full-width characters along the lower margin: this high, or less where they would not fit.
Coverage FillWords(std::string_view words, int size, float margin, float height);

}
