#include "platform/text/TextMesh.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Log.h"
#include "platform/text/Glyphs.h"
#include "platform/text/SpriteSheet.h"

namespace Platform {

namespace {

// Larger glyphs are drawn in this size and shown larger.
constexpr float c_largestPicture = 200;

std::array<DrawList::Vertex, 4> Quad(glm::vec2 min, glm::vec2 max, glm::vec2 texMin, glm::vec2 texMax,
                                     uint32_t color) {
    return {{{{min.x, min.y, 0}, texMin, color},
             {{min.x, max.y, 0}, {texMin.x, texMax.y}, color},
             {{max.x, max.y, 0}, texMax, color},
             {{max.x, min.y, 0}, {texMax.x, texMin.y}, color}}};
}

class Writer {
  public:
    Writer(const TextLayout& layout, float scale, bool now) : _layout(layout), _scale(scale), _now(now) {}

    // Asks for all glyphs, also once one is missing, so that the workers have them together.
    template <class WishOf>
    void Write(const Color& color, bool tagsColor, const WishOf& wishOf) {
        for (const TextGlyph& glyph : _layout.Glyphs) {
            if (!glyph.Face || glyph.Size <= 0) continue;
            glm::vec2 pen = glyph.Pen;
            const Glyphs::Wish wish = wishOf(glyph, pen);
            const Glyphs::Place* place = Glyphs::Find(wish, _now);
            if (!place) {
                _complete = false;
            } else if (place->Min != place->Max) {
                const bool tagged = tagsColor && glyph.HasColor;
                const Color shown = tagged ? glyph.Color * Color(1, 1, 1, color.a) : color;
                const float size = wish.Kind == Glyphs::Kind::Field ? Glyphs::FieldSize : wish.Form.Size;
                AddQuad(pen, *place, glyph.Size / size, DrawList::Pack(shown));
            }
        }
    }

    bool IsComplete() const { return _complete; }
    std::vector<DrawList::Vertex> Corners;

  private:
    void AddQuad(glm::vec2 pen, const Glyphs::Place& place, float larger, uint32_t color) {
        const auto quad = Quad((pen + place.Min * larger) / _scale, (pen + place.Max * larger) / _scale,
                               place.TexMin, place.TexMax, color);
        Corners.insert(Corners.end(), quad.begin(), quad.end());
    }

    const TextLayout& _layout;
    const float _scale;
    const bool _now;
    bool _complete = true;
};

template <class Write>
bool MakeMesh(const TextLayout& layout, float scale, TextMesh& mesh, bool now, const Write& write) {
    // A new sheet may begin while glyphs are asked for; those found before are then on the old one.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const auto sheet = Glyphs::Sheet();
        Writer writer(layout, scale, now);
        write(writer);
        if (!writer.IsComplete()) return false;
        if (Glyphs::Sheet() == sheet) {
            mesh = {sheet, std::move(writer.Corners), {}};
            return true;
        }
    }
    Log::Error("A text has more different glyphs than fit on one sheet: it is not shown");
    mesh = {};
    return true;
}

}

bool MakePlainMesh(const TextLayout& layout, const PlainInk& ink, float scale, TextMesh& mesh, bool now) {
    const auto wishOf = [&](const TextGlyph& glyph, glm::vec2& pen, float outline) {
        const float size = std::min(glyph.Size, c_largestPicture);
        Glyphs::Wish wish{.Face = glyph.Face, .Glyph = glyph.Glyph, .Form = {.Size = size}};
        wish.Form.Bolder = glyph.Bolder;
        wish.Form.Slanted = glyph.Slanted;
        if (outline > 0) {
            wish.Kind = Glyphs::Kind::Outline;
            wish.Outline = outline * size / glyph.Size;
        }
        // Ideographs stand on whole pixels. Letters are set more finely, or their gaps would look uneven.
        const bool wide = layout.Characters[size_t(glyph.Character)].Width > glyph.Size * 0.9f;
        const float steps = wide ? 1 : 4;
        const float x = std::floor(pen.x * steps + 0.5f) / steps;
        wish.Form.Shift = x - std::floor(x);
        pen = {std::floor(x), std::round(pen.y)};
        return wish;
    };
    return MakeMesh(layout, scale, mesh, now, [&](Writer& writer) {
        const float outline = ink.OutlineWidth * scale;
        if (ink.Outline.a > 0 && outline > 0) {
            writer.Write(ink.Outline * Color(1, 1, 1, ink.Color.a), false,
                         [&](const TextGlyph& glyph, glm::vec2& pen) { return wishOf(glyph, pen, outline); });
        }
        writer.Write(ink.Color, true,
                     [&](const TextGlyph& glyph, glm::vec2& pen) { return wishOf(glyph, pen, 0); });
    });
}

static void AddInsets(const TextLayout& layout, const SpriteSheet* sprites, uint32_t color, float scale,
                      TextMesh& mesh) {
    for (const TextGlyph& glyph : layout.Glyphs) {
        if (glyph.Face) continue;
        const Sprite* sprite = sprites ? sprites->Find(int(glyph.Glyph)) : nullptr;
        const Rect part = sprite ? sprite->TexCoords() : Rect{0, 0, 1, 1};
        const float width = glyph.Size * SpriteSheet::Proportion(sprites, int(glyph.Glyph));
        mesh.Insets.push_back({sprite ? sprite->Texture() : Texture::Missing(),
                               Quad(glyph.Pen / scale, (glyph.Pen + glm::vec2(width, glyph.Size)) / scale,
                                    part.Min(), part.Max(), color)});
    }
}

bool MakeFieldMesh(const TextLayout& layout, const Color& color, const SpriteSheet* sprites, float scale,
                   TextMesh& mesh, bool now) {
    const bool made = MakeMesh(layout, scale, mesh, now, [&](Writer& writer) {
        writer.Write(color, true, [](const TextGlyph& glyph, glm::vec2&) {
            Glyphs::Wish wish{.Face = glyph.Face, .Glyph = glyph.Glyph, .Kind = Glyphs::Kind::Field};
            wish.Form.Bolder = glyph.Bolder;
            wish.Form.Slanted = glyph.Slanted;
            return wish;
        });
    });
    if (made) AddInsets(layout, sprites, DrawList::Pack({1, 1, 1, color.a}), scale, mesh);
    return made;
}

}
