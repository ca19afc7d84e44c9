#include "platform/text/TextElement.h"

#include "platform/text/Glyphs.h"

namespace Platform {

void TextElement::Changed(Dirty dirty) {
    _drawn = false;
    if (dirty == Size) _laidOut = false;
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
    _drawn = Draw(Layout(), _scale, _mesh, now);
    _arrival.End();
    if (!_drawn) _arrival = Glyphs::OnArrived.Add(Bind<&TextElement::GlyphsArrived>(this));
}

void TextElement::GlyphsArrived() {
    _arrival.End();
    OnVerticesDirty.RaiseSafely();
}

std::vector<TextCorner> TextElement::Corners() const {
    std::vector<TextCorner> corners(size_t(_mesh.Characters) * 4);
    for (const TextMesh::Part& part : _mesh.Parts) {
        for (size_t i = 0; i < part.Corners.size(); ++i)
            corners[size_t(part.Characters[i / 4]) * 4 + i % 4] = {part.Corners[i].Position,
                                                                   part.Corners[i].Color};
    }
    return corners;
}

void TextElement::SetCorners(std::span<const TextCorner> corners) {
    if (corners.size() != size_t(_mesh.Characters) * 4) return;
    for (TextMesh::Part& part : _mesh.Parts) {
        for (size_t i = 0; i < part.Corners.size(); ++i) {
            const TextCorner& corner = corners[size_t(part.Characters[i / 4]) * 4 + i % 4];
            part.Corners[i].Position = corner.Place;
            part.Corners[i].Color = corner.Color;
        }
    }
    OnVerticesDirty.RaiseSafely();
}

void TextElement::OnDisabled() {
    _arrival.End();
    _mesh = {};
    _drawn = false;
}

}
