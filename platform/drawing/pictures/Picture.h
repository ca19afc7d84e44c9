#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Platform {

// The value is the number of bytes a pixel has.
enum class PixelFormat { Alpha = 1, Rgb = 3, Rgba = 4 };

// Pixels in memory. Rows count from the bottom, here and in textures; files have them turned round.
struct Picture {
    int Width = 0;
    int Height = 0;
    PixelFormat Format = PixelFormat::Rgba;
    std::vector<uint8_t> Bytes;
};

// Reads a PNG or JPEG file, on any thread. None if it is something else or damaged.
std::optional<Picture> DecodePicture(std::span<const uint8_t> file);

std::vector<uint8_t> EncodePng(const Picture& picture);

// These pixels with fewer channels.
std::vector<uint8_t> FromRgba(std::vector<uint8_t> rgba, PixelFormat format);

}
