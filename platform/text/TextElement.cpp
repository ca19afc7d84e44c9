#include "platform/text/TextElement.h"

#include <utility>

#include "platform/text/Glyphs.h"

namespace Platform {

void TextElement::Changed(Dirty dirty) {
    _drawn = false;
    if (dirty == Size) _laidOut = false;
    _corners.clear();
    OnVerticesDirty.RaiseSafely();
    if (dirty == Size) OnLayoutDirty.RaiseSafely();
}

void TextElement::SetMaterial(std::shared_ptr<Material> material) {
    if (_material == material) return;
    _material = std::move(material);
    OnMaterialDirty.RaiseSafely();
}

void TextElement::SetArea(glm::vec2 size, glm::vec2 pivot, float scale) {
    if (_size == size && _pivot == pivot && _scale == scale) return;
    _size = size;
    _pivot = pivot;
    _scale = scale;
    Changed(Size);
}

TextSettings TextElement::Settings() const {
    return {.Font = GetFont(),
            .FontSize = _fontSize,
            .Style = _style,
            .LineSpacing = _lineSpacing,
            .CharacterSpacing = _characterSpacing,
            .Anchor = _anchor,
            .Pivot = _pivot,
            .Wrap = _wrap,
            .Markup = _markup ? Tags() : Markup::Off,
            .Scale = _scale};
}

const TextLayout& TextElement::Layout() {
    if (!_laidOut) _layout = TextLayout::Make(_text, Settings(), _size);
    _laidOut = true;
    return _layout;
}

void TextElement::MakeMesh(bool now) {
    if (_drawn) return;
    if (!std::exchange(_followsGlyphs, true))
        _glyphs = Glyphs::OnChanged.Add(Bind<&TextElement::GlyphsChanged>(this));
    _drawn = Draw(Layout(), _scale, _mesh, now);
    if (_drawn) MoveCorners();
}

void TextElement::MoveCorners() {
    if (_corners.size() != _mesh.Corners.size()) return;
    for (size_t i = 0; i < _corners.size(); ++i) {
        _mesh.Corners[i].Position = _corners[i].Place;
        _mesh.Corners[i].Color = _corners[i].Color;
    }
}

std::vector<TextCorner> TextElement::Corners() const {
    std::vector<TextCorner> corners;
    for (const DrawList::Vertex& corner : _mesh.Corners) corners.push_back({corner.Position, corner.Color});
    return corners;
}

void TextElement::SetCorners(std::vector<TextCorner> corners) {
    if (corners.size() != _mesh.Corners.size()) return;
    _corners = std::move(corners);
    MoveCorners();
    OnVerticesDirty.RaiseSafely();
}

void TextElement::GlyphsChanged() {
    if (_drawn && _mesh.Sheet == Glyphs::Sheet()) return;
    _drawn = false;
    OnVerticesDirty.RaiseSafely();
}

void TextElement::OnDisabled() {
    _glyphs.End();
    _followsGlyphs = false;
    _mesh = {};
    _drawn = false;
}

}
