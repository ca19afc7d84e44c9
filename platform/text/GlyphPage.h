#pragma once

#include <vector>

#include "platform/drawing/pictures/Texture.h"
#include "platform/text/FontFace.h"

namespace Platform {

// A texture that is filled with pictures of glyphs. They reach the device together, when it is next drawn.
class GlyphPage final : public Texture {
  public:
    static constexpr int Side = 1024;

    explicit GlyphPage(bool isColored);

    // Takes the pixels and says where they are, from the corner of the first row. False when there is no
    // room.
    bool Put(GlyphPicture& picture, int& x, int& y);
    // All room is free again.
    void Clear();

    bool IsColored() const { return Format() == PixelFormat::Rgba; }
    uint32_t DeviceName() override;

    int64_t LastUse = 0;

  private:
    struct Shelf {
        int Top, Height, Used;
    };
    struct Upload {
        int X, Y;
        GlyphPicture Picture;
    };
    std::vector<Shelf> _shelves;
    std::vector<Upload> _uploads;
};

}
