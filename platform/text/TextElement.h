#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "platform/text/TextLayout.h"
#include "platform/text/TextMesh.h"

namespace Platform {

class Material;

struct TextCorner {
    glm::vec3 Place;
    uint32_t Color;  // DrawList::Pack
};

// What the two text renderers share. The canvas tells it its area and draws its mesh. A setter that is given
// an equal value does nothing and reports nothing.
class TextElement : public Component {
  public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text) { Change(_text, std::move(text), Size); }

    const std::shared_ptr<Font>& GetFont() const { return _font ? _font.Shared() : Font::Default(); }
    void SetFont(std::shared_ptr<Font> font) { Change(_font, Asset<Font>(std::move(font)), Size); }
    float FontSize() const { return _fontSize; }
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color) { Change(_color, color, Look); }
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
    void SetMarkup(bool markup) { Change(_markup, markup, Size); }

    // None is the usual look.
    std::shared_ptr<Material> GetMaterial() const { return _material; }
    void SetMaterial(std::shared_ptr<Material> material);

    // Raised inside the setter, once for each change.
    Event<> OnLayoutDirty, OnVerticesDirty, OnMaterialDirty;

    // Size in canvas units, where in it the origin is, and how many pixels a unit has.
    void SetArea(glm::vec2 size, glm::vec2 pivot, float scale);

    // How the element lays out any text: for measuring and cutting.
    virtual TextSettings Settings() const;
    // Its own text in its area.
    const TextLayout& Layout();
    // In canvas units, right as soon as the text is set.
    float PreferredWidth() { return Layout().PreferredWidth / _scale; }
    float PreferredHeight() { return Layout().PreferredHeight / _scale; }

    // What to draw. While new glyphs are on their way it stays the former one.
    const TextMesh& Mesh() { return MakeMesh(false), _mesh; }

    // Makes the mesh in this call. Then the corners of its characters, four each, can be read and moved: they
    // stay so until the text or its look changes. Corners of another number are those of a former text, and
    // are ignored.
    void UpdateNow() { MakeMesh(true); }
    std::vector<TextCorner> Corners() const;
    void SetCorners(std::span<const TextCorner> corners);

    void OnDisabled() override;

    FIELDS(AS(_text, "text"), AS(_font, "font"), AS(_fontSize, "fontSize"), AS(_color, "color"),
           AS(_anchor, "anchor"), AS(_style, "style"), AS(_wrap, "wrap"), AS(_lineSpacing, "lineSpacing"),
           AS(_characterSpacing, "characterSpacing"), AS(_markup, "markup"));

  protected:
    enum Dirty { Look, Size };
    template <class T>
    void Change(T& field, T value, Dirty dirty) {
        if (field == value) return;
        field = std::move(value);
        Changed(dirty);
    }
    void Changed(Dirty dirty);

    // The tags that this renderer knows.
    virtual Markup Tags() const = 0;
    // False while glyphs are missing; `now` does not wait for them.
    virtual bool Draw(const TextLayout& layout, float scale, TextMesh& mesh, bool now) const = 0;

    float _fontSize = 24;

  private:
    void MakeMesh(bool now);
    void GlyphsArrived();

    std::string _text;
    Asset<Font> _font;
    Color _color{1, 1, 1, 1};
    TextAnchor _anchor = TextAnchor::UpperLeft;
    FontStyle _style = FontStyle::Normal;
    bool _wrap = true;
    float _lineSpacing = 1;
    float _characterSpacing = 0;
    bool _markup = false;
    std::shared_ptr<Material> _material;

    glm::vec2 _size{};
    glm::vec2 _pivot{0.5f, 0.5f};
    float _scale = 1;

    TextLayout _layout;
    TextMesh _mesh;
    bool _laidOut = false, _drawn = false;
    Subscription _arrival;  // of glyphs that the mesh waits for
};

}
