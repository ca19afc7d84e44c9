/*
 * Opens a font from a mapped file or from bytes in memory, measures it with HarfBuzz and draws its
 * glyphs with FreeType. Both libraries read the same blob, which has to outlive them. The
 * constructor sets up the measuring side and then makes it immutable, so that threads can share it
 * without a lock. Draw borrows FreeType objects from an idle list, or opens new ones, works
 * outside the lock and gives them back. A face without bytes draws boxes.
 */
#include "platform/text/FontFace.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <ft2build.h>
#include <span>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

namespace Platform {

namespace {

// Pictures of one face between two calls of LetGoOfFile: fewer would read pages again more often,
// more would keep them longer.
constexpr unsigned DrawnAtOnce = 32;

uint32_t NextNumber() {
    static std::atomic<uint32_t> s_last = 0;
    return ++s_last;
}

// The file's bytes where they lie; nothing where it can't be read.
hb_blob_t* Map(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return hb_blob_get_empty();
    struct stat info = {};
    const size_t size = fstat(file, &info) == 0 ? size_t(info.st_size) : 0;
    void* const bytes = size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    // The mapping stays valid without the descriptor.
    close(file);
    if (bytes == MAP_FAILED) return hb_blob_get_empty();
    using Mapping = std::span<char>;
    // The blob owns the mapping and undoes it when its last reference goes. munmap needs the size
    // too, so both travel in a small object on the heap.
    return hb_blob_create(static_cast<char*>(bytes), unsigned(size), HB_MEMORY_MODE_READONLY,
                          new Mapping(static_cast<char*>(bytes), size), [](void* owned) {
                              const std::unique_ptr<Mapping> mapping(static_cast<Mapping*>(owned));
                              munmap(mapping->data(), mapping->size());
                          });
}

}

// FreeType wants a library of its own for each thread.
struct FontFace::Outlines {
    FT_Library Library = nullptr;
    FT_Face Face = nullptr;

    Outlines(hb_blob_t* file, unsigned index) {
        unsigned size = 0;
        const char* bytes = hb_blob_get_data(file, &size);
        if (FT_Init_FreeType(&Library)) return;
        // FreeType does not copy these bytes, it reads them as long as the face is open. On
        // failure Face stays null, which Draw checks.
        if (FT_New_Memory_Face(Library, reinterpret_cast<const FT_Byte*>(bytes), size, FT_Long(index), &Face))
            Face = nullptr;
    }
    // Ending the library also closes the face that was opened in it.
    ~Outlines() { FT_Done_FreeType(Library); }
    Outlines(const Outlines&) = delete;
};

// The order matters: GlyphOf needs _shaper, ReadHeights divides by the final _unitsPerEm, and
// nothing may change the font once it is immutable. The font holds its own reference to the face,
// so the local one can go.
FontFace::FontFace(hb_blob_t* file, unsigned index) : _number(NextNumber()), _file(file), _index(index) {
    hb_face_t* face = hb_face_create(file, index);
    hb_face_make_immutable(face);
    _isColored = hb_ot_color_has_png(face);
    _unitsPerEm = float(hb_face_get_upem(face));
    _shaper = hb_font_create(face);
    hb_face_destroy(face);
    // Emoji are wider than their em, all alike.
    if (_isColored) _unitsPerEm = float(std::max(1, hb_font_get_glyph_h_advance(_shaper, GlyphOf(0x1F600))));
    ReadHeights();
    hb_font_make_immutable(_shaper);
}

FontFace::~FontFace() {
    // The idle outlines still point into the file's bytes, so they go before the blob does.
    _idle.clear();
    hb_font_destroy(_shaper);
    hb_blob_destroy(_file);
}

// The constructor doesn't fail on bad bytes: HarfBuzz then gives a face without glyphs, and that
// is what tells.
std::shared_ptr<FontFace> FontFace::Checked(hb_blob_t* file, unsigned index) {
    std::shared_ptr<FontFace> made(new FontFace(file, index));
    return hb_face_get_glyph_count(hb_font_get_face(made->_shaper)) > 0 ? made : nullptr;
}

std::shared_ptr<FontFace> FontFace::FromFile(const std::string& path, unsigned index) {
    auto face = Checked(Map(path), index);
    // Only now may Draw let go of pages; for FromBytes this stays false.
    if (face) face->_isMapped = true;
    return face;
}

std::shared_ptr<FontFace> FontFace::FromBytes(std::string bytes, unsigned index) {
    // The string lives on the heap so that its bytes keep their address until the blob deletes it.
    auto* kept = new std::string(std::move(bytes));
    return Checked(hb_blob_create(kept->data(), unsigned(kept->size()), HB_MEMORY_MODE_READONLY, kept,
                                  [](void* owned) { delete static_cast<std::string*>(owned); }),
                   index);
}

std::shared_ptr<FontFace> FontFace::OfBoxes() {
    // Goes around Checked, which would refuse a face without glyphs. Draw knows it by its empty
    // blob.
    return std::shared_ptr<FontFace>(new FontFace(hb_blob_get_empty(), 0));
}

uint32_t FontFace::GlyphOf(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(_shaper, character, &glyph) ? glyph : 0;
}

// Spreads the line's height evenly around the middle of the ideographs' square. With a square from
// -0.12 to 0.88 the middle is 0.38; a height of 1.4 then gives an ascent of 1.08 and a descent of
// 0.32. DrawColored places emoji around the same 0.38.
void FontFace::ReadHeights() {
    const auto metric = [&](hb_ot_metrics_tag_t tag, float otherwise) {
        hb_position_t value = 0;
        return hb_ot_metrics_get_position(_shaper, tag, &value) ? float(value) / _unitsPerEm : otherwise;
    };
    const auto edge = [&](hb_ot_layout_baseline_tag_t tag) {
        hb_position_t value = 0;
        hb_ot_layout_get_baseline_with_fallback(_shaper, tag, HB_DIRECTION_LTR, HB_SCRIPT_HAN, HB_TAG_NONE,
                                                &value);
        return float(value) / _unitsPerEm;
    };
    const float ascender = metric(HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER, 0.88f);
    const float descender = metric(HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER, -0.12f);
    const float gap = std::max(0.f, metric(HB_OT_METRICS_TAG_HORIZONTAL_LINE_GAP, 0));
    // A damaged file may say anything.
    const float height = std::clamp(ascender - descender + gap, 1.f, 3.f);
    const float bottom = std::clamp(edge(HB_OT_LAYOUT_BASELINE_TAG_IDEO_EMBOX_BOTTOM_OR_LEFT), -1.f, 0.f);
    const float top = std::clamp(edge(HB_OT_LAYOUT_BASELINE_TAG_IDEO_EMBOX_TOP_OR_RIGHT), 0.5f, 2.f);
    const float middle = (top + bottom) / 2;
    _ascent = middle + height / 2;
    _descent = height / 2 - middle;
    _squareDescent = -bottom;
}

// What is taken belongs to the caller alone until Draw puts it back. A new one is opened after the
// lock is released, so that others needn't wait for it.
std::unique_ptr<FontFace::Outlines> FontFace::TakeOutlines() const {
    {
        const std::lock_guard lock(_idleLock);
        if (!_idle.empty()) {
            auto taken = std::move(_idle.back());
            _idle.pop_back();
            return taken;
        }
    }
    return std::make_unique<Outlines>(_file, _index);
}

namespace {

// At size 48 a frame 20 wide and 38 high with lines of 3 pixels, standing on the baseline. The
// least side of 3 leaves a hole even in the smallest.
GlyphPicture Box(const GlyphForm& form) {
    GlyphPicture box;
    box.Width = std::max(3, int(form.Size * 0.42f));
    box.Height = std::max(3, int(form.Size * 0.8f));
    box.Left = 1;
    box.Top = box.Height;
    const int line = std::max(1, int(form.Size / 16));
    for (int y = 0; y < box.Height; ++y) {
        for (int x = 0; x < box.Width; ++x) {
            const int edge = std::min({x, y, box.Width - 1 - x, box.Height - 1 - y});
            box.Pixels.push_back(edge < line ? 255 : 0);
        }
    }
    return box;
}

GlyphPicture DrawOutline(FT_Face face, uint32_t glyph, const GlyphForm& form) {
    // FreeType counts in 64ths of a pixel, and at 72 dpi a point is a pixel: 48 becomes 3072.
    const auto size = FT_F26Dot6(std::lround(form.Size * 64));
    if (FT_Set_Char_Size(face, size, size, 72, 72)) return {};
    const int how = FT_LOAD_NO_BITMAP | (form.Fitted ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING);
    if (FT_Load_Glyph(face, glyph, how) || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};

    FT_Outline* outline = &face->glyph->outline;
    if (form.Bolder) {
        // Emboldening grows the outline to the right and upwards by the whole strength, 2 pixels
        // at size 48. Moving it back by half makes it grow alike on all sides.
        FT_Outline_Embolden(outline, size / 24);
        FT_Outline_Translate(outline, -size / 48, -size / 48);
    }
    if (form.Slanted) {
        // Moves each point right by a fifth of its height: 40 pixels above the baseline, that is
        // 8.
        const FT_Matrix slant{0x10000, 0x10000 / 5, 0, 0x10000};
        FT_Outline_Transform(outline, &slant);
    }
    FT_Outline_Translate(outline, FT_Pos(std::lround(form.Shift * 64)), 0);

    // A damaged font must not ask for a picture as large as the memory.
    FT_BBox bounds;
    FT_Outline_Get_CBox(outline, &bounds);
    // Eight ems each way, 384 pixels at size 48, tested before rendering reserves the memory.
    const FT_Pos limit = size * 8;
    if (bounds.xMin < -limit || bounds.yMin < -limit || bounds.xMax > limit || bounds.yMax > limit) return {};
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return {};

    const FT_Bitmap& drawn = face->glyph->bitmap;
    GlyphPicture picture{int(drawn.width), int(drawn.rows), face->glyph->bitmap_left, face->glyph->bitmap_top,
                         std::vector<uint8_t>(size_t(drawn.width) * drawn.rows)};
    for (unsigned row = 0; row < drawn.rows; ++row) {
        std::memcpy(picture.Pixels.data() + size_t(row) * drawn.width,
                    drawn.buffer + ptrdiff_t(row) * drawn.pitch, drawn.width);
    }
    return picture;
}

// The font has its pictures in one size: each pixel here is the mean of those that it covers there.
GlyphPicture DrawColored(FT_Face face, uint32_t glyph, float size) {
    if (FT_Select_Size(face, 0) || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR)) return {};
    const FT_Bitmap& whole = face->glyph->bitmap;
    if (whole.pixel_mode != FT_PIXEL_MODE_BGRA || !whole.width || !whole.rows) return {};

    GlyphPicture picture{.Width = std::max(1, int(std::lround(size)))};
    // A picture of 136 by 128 drawn at size 32 has a step of 4.25 and becomes 30 pixels high.
    const float step = float(whole.width) / float(picture.Width);
    picture.Height = std::clamp(int(std::lround(float(whole.rows) / step)), 1, 2 * picture.Width);
    // In the middle of the square of the ideographs.
    picture.Top = int(std::lround(0.38f * size + float(picture.Height) / 2));
    picture.Pixels.reserve(size_t(picture.Width * picture.Height) * 4);
    // The source pixels behind one target pixel, the end not included. With a step of 4.25 they
    // are 0 to 4, 4 to 8, 8 to 12, 12 to 17. When enlarging there is still at least one, so the
    // mean below never divides by zero.
    const auto range = [&](int at, unsigned most) {
        const auto from = std::min(unsigned(float(at) * step), most - 1);
        return std::pair(from, std::clamp(unsigned(float(at + 1) * step), from + 1, most));
    };
    for (int y = 0; y < picture.Height; ++y) {
        const auto [top, bottom] = range(y, whole.rows);
        for (int x = 0; x < picture.Width; ++x) {
            const auto [left, right] = range(x, whole.width);
            unsigned sums[4] = {};
            for (unsigned row = top; row < bottom; ++row) {
                const uint8_t* const pixels = whole.buffer + ptrdiff_t(row) * whole.pitch;
                for (unsigned at = left * 4; at < right * 4; ++at) sums[at % 4] += pixels[at];
            }
            // Their colours are already multiplied by alpha.
            const auto& [blue, green, red, alpha] = sums;
            // Dividing by the summed alpha undoes that multiplication, and clear pixels don't
            // darken the edge: a red of 200 over an alpha of 400 gives 127.
            for (const unsigned color : {red, green, blue})
                picture.Pixels.push_back(uint8_t(alpha ? std::min(255u, color * 255 / alpha) : 0));
            picture.Pixels.push_back(uint8_t(alpha / ((bottom - top) * (right - left))));
        }
    }
    return picture;
}

}

// A page that was read stays in the game's memory, and its neighbours with it: soon that is the whole file.
void FontFace::LetGoOfFile() const {
    unsigned size = 0;
    const char* const bytes = hb_blob_get_data(_file, &size);
    // Dropped pages are read from the file again when next touched, even by a thread that is
    // drawing now. Bytes on the heap have no file to come back from, hence _isMapped.
    madvise(const_cast<char*>(bytes), size, MADV_DONTNEED);
}

GlyphPicture FontFace::Draw(uint32_t glyph, const GlyphForm& form) const {
    if (hb_blob_get_length(_file) == 0) return Box(form);
    auto outlines = TakeOutlines();
    // Outlines that failed to open are not kept, so the next call tries anew.
    if (!outlines->Face) return {};
    GlyphPicture picture =
        _isColored ? DrawColored(outlines->Face, glyph, form.Size) : DrawOutline(outlines->Face, glyph, form);
    // The picture has its own pixels by now, so another thread may take the outlines. The lock
    // guards _drawn as well.
    const std::lock_guard lock(_idleLock);
    _idle.push_back(std::move(outlines));
    if (_isMapped && ++_drawn % DrawnAtOnce == 0) LetGoOfFile();
    return picture;
}

}
