#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/text/TextLayout.h"
#include "platform/text/TextMesh.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/Layout.h"

namespace Platform {

// What a text does that is too long: run over or be cut off below, or shrink a little and then end in "…".
ENUM(TextFit, (None, 0), (Shrink, 1));

struct TextCorner {
    glm::vec3 Place;
    uint32_t Color;  // DrawList::Pack
};

// What the two text renderers share. It is laid out in the rectangle of its object, in the pixels of its
// canvas. A setter that is given an equal value does nothing and reports nothing.
class TextElement : public Graphic, public TakesSizeChange, public WishesSize {
  public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text) { Change(_text, std::move(text), Size); }

    const std::shared_ptr<Font>& GetFont() const { return _font ? _font.Shared() : Font::Default(); }
    void SetFont(std::shared_ptr<Font> font) { Change(_font, Asset<Font>(std::move(font)), Size); }
    float FontSize() const { return _fontSize; }
    TextAnchor Anchor() const { return _anchor; }
    void SetAnchor(TextAnchor anchor) { Change(_anchor, anchor, Size); }
    FontStyle Style() const { return _style; }
    void SetStyle(FontStyle style) { Change(_style, style, Size); }
    bool Wraps() const { return _wrap; }
    void SetWraps(bool wrap) { Change(_wrap, wrap, Size); }
    float CharacterSpacing() const { return _characterSpacing; }
    void SetCharacterSpacing(float spacing) { Change(_characterSpacing, spacing, Size); }
    // Whether tags are obeyed: never in what players wrote.
    bool HasMarkup() const { return _markup; }

    void SetMaterial(std::shared_ptr<Material> material) override;

    // Raised inside the setter, once for each change.
    Event<> OnLayoutDirty, OnVerticesDirty, OnMaterialDirty;

    // How the element lays out any text: for measuring and cutting.
    virtual TextSettings Settings();
    // Its own text in its area.
    const TextLayout& Layout();
    // In canvas units, right as soon as the text is set.
    float PreferredWidth() { return Layout().PreferredWidth / _scale; }
    float PreferredHeight() { return Layout().PreferredHeight / _scale; }
    // Pixels in a canvas unit.
    float PixelsPerUnit() {
        TakeArea();
        return _scale;
    }

    // What to draw. While new glyphs are on their way it stays the former one.
    const TextMesh& Mesh() {
        MakeMesh(false);
        return _mesh;
    }

    // Makes the mesh in this call. Then the corners of its characters, four each, can be read and moved: they
    // stay so until the text or its look changes. Corners of another number are those of a former text, and
    // are ignored.
    void UpdateNow() { MakeMesh(true); }
    std::vector<TextCorner> Corners() const;
    void SetCorners(std::span<const TextCorner> corners);

    void Paint(CanvasPainter& painter) override;
    void OnSizeChanged() override { Changed(Look); }
    SizeWish Wish(int axis) override { return {.Preferred = axis ? PreferredHeight() : PreferredWidth()}; }
    void OnDisabled() override;

    FIELDS_AFTER(Graphic, _text, _font, _fontSize, _anchor, _style, _wrap, _phrases, _fit, _lineSpacing,
                 _characterSpacing, _markup);

  protected:
    void Changed(Dirty dirty) override;

    // The tags that this renderer knows.
    virtual Markup Tags() const = 0;
    // Whether the mesh is right in the very pixels for which it was made.
    virtual bool IsForPixels() const = 0;
    // False while glyphs are missing; `now` does not wait for them.
    virtual bool Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const = 0;

    float _fontSize = 24;

  private:
    void TakeArea();
    void MakeMesh(bool now);
    void GlyphsArrived();

    std::string _text;
    Asset<Font> _font;
    TextAnchor _anchor = TextAnchor::UpperLeft;
    FontStyle _style = FontStyle::Normal;
    bool _wrap = true;
    bool _phrases = true;
    TextFit _fit = TextFit::None;
    float _lineSpacing = 1;
    float _characterSpacing = 0;
    bool _markup = false;

    glm::vec2 _size{};
    glm::vec2 _pivot{0.5f, 0.5f};
    float _scale = 1;

    TextLayout _layout;
    TextMesh _mesh;
    bool _laidOut = false, _drawn = false;
    Subscription _arrival;  // of glyphs that the mesh waits for
};

}
