/*
 * Keeps a text's layout and mesh as two cached stages. A change of size drops both, while a change
 * of look drops only the mesh. Every path to them first takes over the rectangle and canvas scale,
 * then rebuilds what is stale. If glyphs are missing, the element subscribes to their arrival and
 * draws again.
 */
#include "platform/text/TextElement.h"

#include "platform/drawing/Graphics.h"
#include "platform/text/Glyphs.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasPainter.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

// The flags fall before any event is raised, so a listener that asks for the layout gets a new
// one.
void TextElement::Changed(Dirty dirty) {
    _drawn = false;
    if (dirty == Size) _laidOut = false;
    Graphic::Changed(dirty);
    if (dirty == Size) MarkForLayout(Object());
    OnVerticesDirty.RaiseSafely();
    if (dirty == Size) OnLayoutDirty.RaiseSafely();
}

void TextElement::SetMaterial(std::shared_ptr<Material> material) {
    if (_material.Shared() == material) return;
    _material = std::move(material);
    Repaint();
    OnMaterialDirty.RaiseSafely();
}

// Compares exactly and does nothing when all is equal, so each getter can afford to call it. The
// pivot counts too, since positions in the layout are measured from it.
void TextElement::TakeArea() {
    const Rectangle* const area = Object().Get<Rectangle>();
    const Canvas* const canvas = GetCanvas();
    const glm::vec2 size = area ? area->Size() : glm::vec2(0), pivot = area ? area->Pivot() : glm::vec2(0.5f);
    const float scale = canvas ? canvas->PixelsPerUnit() : 1;
    if (_size == size && _pivot == pivot && _scale == scale) return;
    _size = size;
    _pivot = pivot;
    _scale = scale;
    _laidOut = _drawn = false;
}

TextSettings TextElement::Settings() {
    TakeArea();
    return {.Font = GetFont(),
            .FontSize = _fontSize,
            .Style = _style,
            .LineSpacing = _lineSpacing,
            .CharacterSpacing = _characterSpacing,
            .Anchor = _anchor,
            .Pivot = _pivot,
            .Wrap = _wrap,
            .Phrases = _phrases,
            .Markup = _markup ? Tags() : Markup::Off,
            .Scale = _scale};
}

const TextLayout& TextElement::Layout() {
    TakeArea();
    if (_laidOut) return _layout;
    _layout = _fit == TextFit::Shrink ? TextLayout::MakeFitting(_text, Settings(), _size)
                                      : TextLayout::Make(_text, Settings(), _size);
    // Set only after Settings(), whose TakeArea() may clear it.
    _laidOut = true;
    return _layout;
}

void TextElement::MakeMesh(bool now) {
    TakeArea();
    if (_drawn) return;
    _drawn = Draw(Layout(), _scale, _mesh, now);
    // Ends the former wait first, so at most one subscription is left.
    _arrival.End();
    if (!_drawn) _arrival = Glyphs::OnArrived.Add(Bind<&TextElement::GlyphsArrived>(this));
}

void TextElement::Paint(CanvasPainter& painter) {
    MakeMesh(Graphics::IsSinglePicture());
    // The next picture may be one that can't wait for what is missing.
    if (!_drawn) Repaint();
    for (const TextMesh::Part& part : _mesh.Parts) {
        if (part.IsColored) {
            painter.AddPlainQuads(part.Corners, part.Picture);
        } else if (IsForPixels()) {
            painter.AddSharpQuads(part.Corners, part.Picture);
        } else {
            painter.AddQuads(part.Corners, part.Picture);
        }
    }
}

// _drawn is still false here, so the next MakeMesh() draws again from the kept layout.
void TextElement::GlyphsArrived() {
    _arrival.End();
    Repaint();
    OnVerticesDirty.RaiseSafely();
}

// Characters without a quad, such as spaces, keep zeroed corners.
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
            // Quad i / 4 names its character: with i = 6 and Characters[1] = 3, this is corner 3 *
            // 4 + 2 = 14.
            const TextCorner& corner = corners[size_t(part.Characters[i / 4]) * 4 + i % 4];
            part.Corners[i].Position = corner.Place;
            part.Corners[i].Color = corner.Color;
        }
    }
    Repaint();
    OnVerticesDirty.RaiseSafely();
}

// The layout stays; only the mesh must be made again.
void TextElement::OnDisabled() {
    _arrival.End();
    _mesh = {};
    _drawn = false;
}

}
