/*
 * Builds the fonts that texts are written in and links them into a chain, along which a missing
 * character is looked for. They come from bytes or from files of the system, and both ways end in
 * the same Font class. Where one can't be opened another takes its place, so that a text still has
 * something to show. The default font is built at its first use and shared from then on.
 */
#include "platform/text/Font.h"

#include "platform/core/Log.h"
#include "platform/scene/DataAsset.h"
#include "platform/text/FontFace.h"

namespace Platform {

namespace {

// The first face of each file is the Japanese one.
const char* const s_regularFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
const char* const s_boldFile = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";
const char* const s_emojiFile = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

}

const std::shared_ptr<Font>& Font::Default() {
    static const std::shared_ptr<Font> s_default = [] {
        auto regular = FontFace::FromFile(s_regularFile);
        if (!regular) {
            Log::Error(std::string("Texts show boxes: there is no font at ") + s_regularFile);
            regular = FontFace::OfBoxes();
        }
        auto emoji = FontFace::FromFile(s_emojiFile);
        return std::make_shared<Font>(std::move(regular), FontFace::FromFile(s_boldFile),
                                      emoji ? std::make_shared<Font>(std::move(emoji), nullptr) : nullptr);
    }();
    return s_default;
}

namespace {

// Bytes that are no font don't fail the load. The default font is asked for inside the maker, so
// decoding alone does not open it.
Result<AssetType::Maker> DecodeFont(const std::string& address, std::string bytes) {
    auto font = Font::FromBytes(std::move(bytes));
    if (!font) Log::Error(address + " is no font: the default one steps in");
    return AssetType::Maker([font = std::move(font)](AssetFinder&) { return font ? font : Font::Default(); });
}
const RegisterAsset<Font> s_font("Font", &DecodeFont);

}

std::shared_ptr<Font> Font::FromBytes(std::string bytes) {
    auto face = FontFace::FromBytes(std::move(bytes));
    return face ? std::make_shared<Font>(std::move(face), nullptr) : nullptr;
}

Font::Font(std::shared_ptr<FontFace> regular, std::shared_ptr<FontFace> bold, std::shared_ptr<Font> next)
    : _regular(std::move(regular)), _bold(std::move(bold)), _next(std::move(next)) {}

// The test for the default font itself ends the chain when the emoji file is missing: without it
// the default would follow itself, and HasGlyph would never return for a character it lacks.
const Font* Font::Next() const {
    if (_next) return _next.get();
    const bool isLast = _regular->IsColored() || this == Default().get();
    return isLast ? nullptr : Default().get();
}

// Asks the regular face alone, so a character that only the bold one has does not count.
bool Font::HasGlyph(char32_t character) const {
    return _regular->GlyphOf(character) || (Next() && Next()->HasGlyph(character));
}

namespace {

// A font whose files the system has: they are read where they lie.
class InstalledFont : public DataAsset {
  public:
    std::string regular, bold;
    Asset<Font> next;
    FIELDS(regular, bold, next);

    // An empty bold name and a bold file that can't be opened both leave the bold face null; only
    // the regular file decides whether another font steps in.
    void OnLoaded() override {
        if (auto face = FontFace::FromFile(regular)) {
            _font = std::make_shared<Font>(std::move(face), bold.empty() ? nullptr : FontFace::FromFile(bold),
                                           next.Shared());
        } else {
            Log::Warning("There is no font at " + regular + ": another one steps in");
            _font = next ? next.Shared() : Font::Default();
        }
    }
    // Null until OnLoaded has run.
    static std::shared_ptr<Font> FontOf(const std::shared_ptr<InstalledFont>& installed) {
        return installed->_font;
    }

  private:
    std::shared_ptr<Font> _font;
};
DATA_ASSET(InstalledFont);
const AlsoAsset<InstalledFont, Font> s_installed(&InstalledFont::FontOf);

}

}
