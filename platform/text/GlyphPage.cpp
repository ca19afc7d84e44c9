/*
 * Packs glyph pictures into shelves, rows of one height that fill from left to right. Their pixels
 * wait in a queue, which is uploaded in order once the device name is asked for. Clear queues a
 * blank page first, so what comes later lies over it.
 */
#include "platform/text/GlyphPage.h"

#include <utility>

namespace Platform {

GlyphPage::GlyphPage(bool isColored)
    : Texture(Empty(), Side, Side, isColored ? PixelFormat::Rgba : PixelFormat::Alpha) {
    Allocate(nullptr);
    Clear();
}

bool GlyphPage::Put(GlyphPicture& picture, int& x, int& y) {
    // Rounded up to a multiple of 4, so that pictures of nearly one height share a shelf: 21
    // becomes 24 and fits shelves from 24 to 30 high.
    const int height = (picture.Height + 3) / 4 * 4;
    Shelf* best = nullptr;
    for (Shelf& shelf : _shelves) {
        const bool fits = shelf.Height >= height && shelf.Height <= height + height / 4;
        if (fits && shelf.Used + picture.Width <= Side && (!best || shelf.Height < best->Height))
            best = &shelf;
    }
    if (!best) {
        const int top = _shelves.empty() ? 0 : _shelves.back().Top + _shelves.back().Height;
        // The picture is still whole here, so another page can take it.
        if (top + height > Side || picture.Width > Side) return false;
        best = &_shelves.emplace_back(Shelf{top, height, 0});
    }
    x = best->Used;
    y = best->Top;
    best->Used += picture.Width;
    _uploads.push_back({x, y, std::move(picture)});
    return true;
}

// The rows between pictures shine into their edges where the screen is shown smaller, so they are blank too.
void GlyphPage::Clear() {
    _shelves.clear();
    _uploads.clear();
    std::vector<uint8_t> blank(size_t(Side) * Side * size_t(Format()));
    _uploads.push_back({0, 0, {.Width = Side, .Height = Side, .Pixels = std::move(blank)}});
}

uint32_t GlyphPage::DeviceName() {
    // Taken out first: Update asks for the name too.
    for (const auto& [x, y, picture] : std::exchange(_uploads, {}))
        Update(x, y, picture.Width, picture.Height, picture.Pixels);
    return Texture::DeviceName();
}

}
