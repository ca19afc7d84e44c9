/*
 * Turns a laid-out text into textured quads, grouped into parts by the picture they use. A Writer
 * looks up a place on a page for each glyph, collects the quads and hands over the mesh only if no
 * place was missing, so the caller can keep the old one and ask again. Plain letters are asked for
 * in their own size and sub-pixel place, with the outline written first so that it lies below.
 * Fields come in one size and are stretched, and sprites follow last.
 */
#include "platform/text/TextMesh.h"

#include <algorithm>
#include <cmath>

#include "platform/text/Glyphs.h"
#include "platform/text/SpriteSheet.h"

namespace Platform {

namespace {

// Larger glyphs are drawn in this size and shown larger.
constexpr float c_largestPicture = 200;

Glyphs::Wish EmojiOf(const TextGlyph& glyph) {
    return {
        .Face = glyph.Face, .Glyph = glyph.Glyph, .Form = {.Size = std::min(glyph.Size, c_largestPicture)}};
}

// Serves for one mesh: what is written later lies above, and Finish comes last because it moves
// the mesh out. The layout is held by reference and must outlive it.
class Writer {
  public:
    Writer(const TextLayout& layout, float scale, bool now) : _layout(layout), _scale(scale), _now(now) {}

    // Asks for all glyphs, also once one is missing, so that the workers have them together. They lie above
    // what was written before. Outlines have one colour, and emoji have none.
    template <class WishOf>
    void Write(const Color& color, bool isOutline, const WishOf& wishOf) {
        // PartOf looks no further back than this. Otherwise letters could join an outline's part
        // on the same page and lie below outlines of later parts.
        _below = _mesh.Parts.size();
        for (const TextGlyph& glyph : _layout.Glyphs) {
            if (!glyph.Face || glyph.Size <= 0) continue;
            const bool isEmoji = glyph.Face->IsColored();
            if (isEmoji && isOutline) continue;
            glm::vec2 pen = glyph.Pen;
            const Glyphs::Wish wish = isEmoji ? EmojiOf(glyph) : wishOf(glyph, pen);
            const Glyphs::Place* place = Glyphs::Find(wish, _now);
            // No place means still missing. A negative page is an answer too: there is nothing to
            // draw, and the mesh can be complete without it.
            if (!place) _complete = false;
            if (!place || place->Page < 0) continue;
            // The text's alpha also fades glyphs with a colour of their own: 0.8 in a text of 0.5
            // gives 0.4.
            Color shown = glyph.HasColor && !isOutline ? glyph.Color * Color(1, 1, 1, color.a) : color;
            if (isEmoji) shown = Color(1, 1, 1, color.a);
            const float size = wish.Kind == Glyphs::Kind::Field ? Glyphs::FieldSize : wish.Form.Size;
            // A plain glyph of 300 was asked for in 200, so its box is stretched by 1.5.
            const float larger = glyph.Size / size;
            AddQuad(PartOf(place->Page), pen + place->Min * larger, pen + place->Max * larger,
                    Rect::Between(place->TexMin, place->TexMax), shown);
        }
    }

    void WriteSprites(const SpriteSheet* sprites, const Color& color) {
        for (const TextGlyph& glyph : _layout.Glyphs) {
            if (glyph.Face) continue;
            const Sprite* sprite = sprites ? sprites->Find(int(glyph.Glyph)) : nullptr;
            const float width = glyph.Size * SpriteSheet::Proportion(sprites, int(glyph.Glyph));
            AddQuad(_mesh.Parts.emplace_back(sprite ? sprite->Texture() : Texture::Missing(), true),
                    glyph.Pen, glyph.Pen + glm::vec2(width, glyph.Size),
                    sprite ? sprite->TexCoords() : Rect{0, 0, 1, 1}, color);
        }
    }

    // False, and no change to the mesh, while a glyph is missing.
    bool Finish(TextMesh& mesh) {
        if (_complete) mesh = std::move(_mesh);
        return _complete;
    }

  private:
    // The reference holds only until the next part is added, as the vector may then move its
    // parts.
    TextMesh::Part& PartOf(int page) {
        for (size_t i = _below; i < _mesh.Parts.size(); ++i) {
            if (_pages[i] == page) return _mesh.Parts[i];
        }
        // Sprites add parts without a page. Filling the gap keeps both vectors in step, and the
        // zeros lie before _below, where nobody looks.
        _pages.resize(_mesh.Parts.size());
        _pages.push_back(page);
        auto picture = Glyphs::Page(page);
        const bool isColored = picture->Format() == PixelFormat::Rgba;
        return _mesh.Parts.emplace_back(std::move(picture), isColored);
    }

    void AddQuad(TextMesh::Part& part, glm::vec2 min, glm::vec2 max, const Rect& tex, const Color& color) {
        // From the layout's units to those of the canvas: at a scale of 2 an x of 30 becomes 15.
        min /= _scale;
        max /= _scale;
        const uint32_t packed = DrawList::Pack(color);
        part.Corners.push_back({{min.x, min.y, 0}, {tex.XMin(), tex.YMin()}, packed});
        part.Corners.push_back({{min.x, max.y, 0}, {tex.XMin(), tex.YMax()}, packed});
        part.Corners.push_back({{max.x, max.y, 0}, {tex.XMax(), tex.YMax()}, packed});
        part.Corners.push_back({{max.x, min.y, 0}, {tex.XMax(), tex.YMin()}, packed});
        part.Characters.push_back(_mesh.Characters++);
    }

    const TextLayout& _layout;
    const float _scale;
    const bool _now;
    bool _complete = true;
    TextMesh _mesh;
    size_t _below = 0;
    std::vector<int> _pages;  // of the parts
};

}

bool MakePlainMesh(const TextLayout& layout, const PlainInk& ink, float scale, TextMesh& mesh, bool now) {
    const auto wishOf = [&](const TextGlyph& glyph, glm::vec2& pen, float outline) {
        const float size = std::min(glyph.Size, c_largestPicture);
        Glyphs::Wish wish{.Face = glyph.Face, .Glyph = glyph.Glyph, .Form = {.Size = size}};
        wish.Form.Bolder = glyph.Bolder;
        wish.Form.Slanted = glyph.Slanted;
        if (outline > 0) {
            wish.Kind = Glyphs::Kind::Outline;
            // The stretch in Write brings the width back: 8 around a glyph of 400 is asked for as
            // 4 and then doubled.
            wish.Outline = outline * size / glyph.Size;
        }
        // Ideographs stand on whole pixels. Letters are set more finely, or their gaps would look uneven.
        const bool wide = layout.Characters[size_t(glyph.Character)].Width > glyph.Size * 0.9f;
        // A narrow glyph at 10.3 goes to 10.25: the pen gets 10 and the picture a shift of 0.25. A
        // wide one goes to 10 without a shift. So there are at most four shifts for which pictures
        // are needed.
        const float steps = wide ? 1 : 4;
        const float x = std::floor(pen.x * steps + 0.5f) / steps;
        wish.Form.Shift = x - std::floor(x);
        pen = {std::floor(x), std::round(pen.y)};
        return wish;
    };
    Writer writer(layout, scale, now);
    const float outline = ink.OutlineWidth * scale;
    if (ink.Outline.a > 0 && outline > 0) {
        writer.Write(ink.Outline * Color(1, 1, 1, ink.Color.a), true,
                     [&](const TextGlyph& glyph, glm::vec2& pen) { return wishOf(glyph, pen, outline); });
    }
    writer.Write(ink.Color, false,
                 [&](const TextGlyph& glyph, glm::vec2& pen) { return wishOf(glyph, pen, 0); });
    return writer.Finish(mesh);
}

bool MakeFieldMesh(const TextLayout& layout, const Color& color, const SpriteSheet* sprites, float scale,
                   TextMesh& mesh, bool now) {
    Writer writer(layout, scale, now);
    // No size is set, since Write measures fields against FieldSize. The pen stays unrounded.
    writer.Write(color, false, [](const TextGlyph& glyph, glm::vec2&) {
        Glyphs::Wish wish{.Face = glyph.Face, .Glyph = glyph.Glyph, .Kind = Glyphs::Kind::Field};
        wish.Form.Bolder = glyph.Bolder;
        wish.Form.Slanted = glyph.Slanted;
        return wish;
    });
    writer.WriteSprites(sprites, {1, 1, 1, color.a});
    return writer.Finish(mesh);
}

}
