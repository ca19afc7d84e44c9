#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

struct hb_blob_t;
struct hb_font_t;

namespace Platform {

// How much of each pixel a glyph covers, 0 to 255, rows from the top. Left and Top lead from the pen on the
// baseline to the upper left corner, y up. Of a coloured face each pixel is red, green, blue and alpha.
struct GlyphPicture {
    int Width = 0, Height = 0;
    int Left = 0, Top = 0;
    std::vector<uint8_t> Pixels;
};

// Which picture of a glyph: its size in pixels, and what the face lacks and the drawing adds.
struct GlyphForm {
    float Size = 0;
    float Shift = 0;  // of the pen to the right, below one pixel
    bool Bolder = false;
    bool Slanted = false;
    bool Fitted = true;  // strokes lie on whole pixel rows: for glyphs that are shown in this very size
};

// One face of a font file. Measuring reads the mapped file in place; outlines are opened by the first who
// draws, and each thread that draws at the same time has its own.
class FontFace : public std::enable_shared_from_this<FontFace> {
  public:
    // Null when this is no font.
    static std::shared_ptr<FontFace> FromFile(const std::string& path, unsigned index = 0);
    static std::shared_ptr<FontFace> FromBytes(std::string bytes, unsigned index = 0);
    // For a machine without any font: a box for every character.
    static std::shared_ptr<FontFace> OfBoxes();
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    // Never the same for two faces of one run.
    uint32_t Number() const { return _number; }

    // 0 when the face lacks the character.
    uint32_t GlyphOf(char32_t character) const;

    // Its glyphs are small pictures, each as large as an ideograph: emoji. They take no other form than a
    // size.
    bool IsColored() const { return _isColored; }

    // Shapes in units of the font, UnitsPerEm to the em.
    hb_font_t* Shaper() const { return _shaper; }
    float UnitsPerEm() const { return _unitsPerEm; }

    // A line's height above and below the baseline, in ems. The em square of the ideographs is in its middle,
    // so that text that is centred looks centred.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }
    // The em square's own reach below the baseline.
    float SquareDescent() const { return _squareDescent; }

    // From any thread. A glyph that cannot be drawn gives an empty picture.
    GlyphPicture Draw(uint32_t glyph, const GlyphForm& form) const;

  private:
    struct Outlines;
    FontFace(hb_blob_t* file, unsigned index);
    static std::shared_ptr<FontFace> Checked(hb_blob_t* file, unsigned index);
    std::unique_ptr<Outlines> TakeOutlines() const;
    void ReadHeights();
    void LetGoOfFile() const;

    const uint32_t _number;
    hb_blob_t* const _file;
    const unsigned _index;
    hb_font_t* _shaper;
    bool _isColored;
    float _unitsPerEm;
    float _ascent, _descent, _squareDescent;
    bool _isMapped = false;
    mutable std::mutex _idleLock;
    mutable unsigned _drawn = 0;
    mutable std::vector<std::unique_ptr<Outlines>> _idle;
};

}
