/*
 * Compares a drawn picture with its stored one and fails the test when too many pixels differ. The
 * sizes are compared first, because the pixel loop walks both byte arrays with one index.
 */
#include "tests/Pictures.h"

#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

using namespace Platform;

namespace {

std::optional<Picture> Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
    return DecodePicture({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

// Pixels that differ in a channel by more than an eye would let pass.
size_t DifferentPixels(const Picture& a, const Picture& b) {
    size_t different = 0;
    for (size_t i = 0; i < a.Bytes.size(); i += 4) {
        int most = 0;
        // The largest channel difference stands for the pixel, so each pixel counts once: 24
        // passes, 25 counts.
        for (size_t c = 0; c < 4; ++c) most = std::max(most, std::abs(a.Bytes[i + c] - b.Bytes[i + c]));
        different += most > 24;
    }
    return different;
}

}

void ExpectPicture(const Picture& drawn, const std::string& name) {
    const std::string expected = "tests/pictures/" + name + ".png", now = "build/" + name + ".png";
    const std::optional<Picture> wanted = Read(expected);
    const bool sameSize = wanted && wanted->Width == drawn.Width && wanted->Height == drawn.Height;
    const size_t different = sameSize ? DifferentPixels(*wanted, drawn) : 0;
    // One pixel in 500 may differ. A picture of 100 by 100 has 10000 pixels and passes with 20 of
    // them different.
    if (sameSize && different * 500 <= drawn.Bytes.size() / 4) return;

    const std::vector<uint8_t> file = EncodePng(drawn);
    std::ofstream(now, std::ios::binary)
        .write(reinterpret_cast<const char*>(file.data()), ptrdiff_t(file.size()));
    // ADD_FAILURE does not end the test, so further pictures are still compared.
    ADD_FAILURE() << (!wanted     ? "There is no " + expected + " yet"
                      : !sameSize ? "Another size than " + expected
                                  : std::to_string(different) + " pixels differ from " + expected)
                  << "; the drawn picture is " << now;
}
