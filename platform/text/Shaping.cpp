/*
 * Splits a text into runs that one font can draw and has HarfBuzz turn each run into glyphs.
 * ShapeText walks the characters, asks FontFor for the first font in the chain that has each of
 * them, and calls ShapeRun when the font changes, a control character comes or the end is reached.
 * Glyphs are appended to the caller's list run by run, with offsets and advances in ems.
 */
#include "platform/text/Shaping.h"

#include <algorithm>
#include <cstdio>
#include <hb.h>
#include <memory>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "platform/core/Log.h"
#include "platform/text/FontFace.h"
#include "platform/text/Markup.h"

namespace Platform {

namespace {

const FontFace& FaceOf(const Font& font, bool bold) {
    return bold && font.Bold() ? *font.Bold() : font.Regular();
}

bool IsControl(char32_t character) {
    return character < 32 || (character >= 127 && character < 160) || character == MarkedText::SpriteMark;
}

// Marks, joiners and selectors stay with the character before them, whichever face that takes.
bool JoinsTheFormer(char32_t character) {
    return character >= 0x300 &&
           (u_hasBinaryProperty(UChar32(character), UCHAR_GRAPHEME_EXTEND) ||
            u_hasBinaryProperty(UChar32(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT));
}

// The selector behind a character that is also a plain sign, such as a heart.
bool IsShownAsEmoji(std::u16string_view text, int next, int end) {
    return next < end && text[size_t(next)] == 0xFE0F;
}

// Null where none has the character.
const Font* FontFor(char32_t character, const Font& first, bool bold, bool asEmoji) {
    // For an emoji the first round takes coloured faces only. The call after the loop then takes
    // any face, and as it passes false it goes no deeper.
    for (const Font* font = &first; font; font = font->Next()) {
        const FontFace& face = FaceOf(*font, bold);
        if ((!asEmoji || face.IsColored()) && face.GlyphOf(character)) return font;
    }
    return asEmoji ? FontFor(character, first, bold, false) : nullptr;
}

// Once for a character: a name with a sign that no font knows may be on every screen.
void LogMissing(char32_t character) {
    static std::vector<char32_t> s_logged;
    if (s_logged.size() >= 100 || std::ranges::find(s_logged, character) != s_logged.end()) return;
    s_logged.push_back(character);
    char line[64];
    std::snprintf(line, sizeof line, "No font has a glyph for U+%04X: a box stands in its place",
                  unsigned(character));
    Log::Warning(line);
}

void ShapeRun(std::u16string_view text, const Font& font, bool bold, int begin, int end,
              std::vector<ShapedGlyph>& glyphs) {
    const FontFace& face = FaceOf(font, bold);
    struct Destroy {
        void operator()(hb_buffer_t* buffer) const { hb_buffer_destroy(buffer); }
    };
    // One buffer serves every call, so two threads must not shape at the same time.
    static const std::unique_ptr<hb_buffer_t, Destroy> s_buffer(hb_buffer_create());
    static const hb_language_t s_japanese = hb_language_from_string("ja", -1);
    // Without ligatures, so that the caret can stand between two letters.
    static const hb_feature_t s_features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};

    hb_buffer_t* buffer = s_buffer.get();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the range in it, so it sees the neighbours of the run, and
    // clusters are indices into the whole text.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()),
                        unsigned(begin), end - begin);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_language(buffer, s_japanese);
    // Fills in only what is not set yet, here the script.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.Shaper(), buffer, s_features, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float em = 1 / face.UnitsPerEm();
    for (unsigned i = 0; i < count; ++i) {
        // The last value is true where bold was wanted but the font has no bold face, so that the
        // regular one was shaped.
        glyphs.push_back({&face, infos[i].codepoint, int(infos[i].cluster), float(places[i].x_offset) * em,
                          float(places[i].y_offset) * em, float(places[i].x_advance) * em,
                          bold && !font.Bold()});
    }
}

}

void ShapeText(std::u16string_view text, int begin, int end, const Font& font, bool bold,
               std::vector<ShapedGlyph>& glyphs) {
    const Font* run = nullptr;  // of the run under way, null between runs
    const auto endRun = [&](int at) {
        if (run) ShapeRun(text, *run, bold, begin, at, glyphs);
        run = nullptr;
    };

    for (int i = begin; i < end;) {
        const int start = i;
        char32_t character = 0;
        U16_NEXT(text.data(), i, end, character);
        if (IsControl(character)) {
            // The run ends before the control character, which gets no glyph; the next character
            // begins a new run.
            endRun(start);
            continue;
        }
        const Font* wanted = FontFor(character, font, bold, IsShownAsEmoji(text, i, end));
        // A mark that is found in another font, or in none, does not cut the run, so HarfBuzz can
        // place it on its letter.
        if (wanted != run && run && JoinsTheFormer(character)) continue;
        if (!wanted) {
            if (!JoinsTheFormer(character)) LogMissing(character);
            wanted = &font;
        }
        if (wanted != run) {
            endRun(start);
            run = wanted;
            // Taken before U16_NEXT moved on, so a run begins at the first half of a surrogate
            // pair and never between the two.
            begin = start;
        }
    }
    endRun(end);
}

}
