/*
 * Holds what graphics share: tint, material and a mesh that is kept between paintings. Changes
 * only set flags. CanvasTree collects the repaint flag and later calls Paint, where MeshGraphic
 * makes its mesh anew if a field or its rectangle in pixels has changed.
 */
#include "platform/ui/Graphic.h"

#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/motion/Animation.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasPainter.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

void Graphic::OnCreated() { GetRectangle(); }

// May add the rectangle, although the method is const.
Rectangle& Graphic::GetRectangle() const { return GetOrAdd<Platform::Rectangle>(Object()); }

Canvas* Graphic::GetCanvas() const { return Object().GetAbove<Canvas>(Inactive::Include); }

void Graphic::Changed(Dirty) { _repaint = true; }

void Graphic::SetTint(const Color& tint) {
    // Comes before the comparison, as a running fade would otherwise move away from a tint that
    // happens to be equal now.
    _fade.Kill();
    if (_tint == tint) return;
    _tint = tint;
    _repaint = true;
}

void Graphic::FadeTint(const Color& to, double seconds) {
    _fade.Kill();
    if (seconds <= 0) return SetTint(to);
    // Sets the field directly, because SetTint would kill the very fade that is calling.
    _fade = Animate([this] { return _tint; },
                    [this](const Color& tint) {
                        _tint = tint;
                        _repaint = true;
                    },
                    to, seconds)
                .Target(this)
                .Ease(Ease::Linear)
                .RealTime();
}

void Graphic::SetMaterial(std::shared_ptr<Material> material) {
    Change(_material, Asset<Material>(std::move(material)), Look);
}

std::shared_ptr<Material> Graphic::RenderedMaterial() const {
    return _material ? _material.Shared() : UsualMaterial();
}

std::shared_ptr<Material> Graphic::OwnMaterial() {
    const std::shared_ptr<Material> rendered = RenderedMaterial();
    // True only while the copy made here is still in use. After another material is set, the next
    // call copies that one.
    if (rendered->InstanceId() == _ownMaterial) return rendered;
    const std::shared_ptr<Material> own = rendered->Copy();
    _ownMaterial = own->InstanceId();
    SetMaterial(own);
    return own;
}

std::shared_ptr<Material> Graphic::UsualMaterial() const {
    // Shared by all graphics that use it and never freed, so it is still valid while the program
    // shuts down.
    static const auto& usual =
        *new std::shared_ptr<Material>(std::make_shared<Material>(Shader::Find("UI/Default")));
    return usual;
}

void GraphicMesh::Clear() {
    Vertices.clear();
    Triangles.clear();
}

void GraphicMesh::AddRect(const Rect& place, const Rect& texCoords, uint32_t color) {
    // Corners go round from the lower left over the upper left, the order that counts as one quad.
    Vertices.push_back({{place.XMin(), place.YMin(), 0}, {texCoords.XMin(), texCoords.YMin()}, color});
    Vertices.push_back({{place.XMin(), place.YMax(), 0}, {texCoords.XMin(), texCoords.YMax()}, color});
    Vertices.push_back({{place.XMax(), place.YMax(), 0}, {texCoords.XMax(), texCoords.YMax()}, color});
    Vertices.push_back({{place.XMax(), place.YMin(), 0}, {texCoords.XMax(), texCoords.YMin()}, color});
}

void MeshGraphic::Changed(Dirty dirty) {
    _made = false;
    Graphic::Changed(dirty);
}

void MeshGraphic::Paint(CanvasPainter& painter) {
    const Rect area = GetRectangle().Own();
    // Soft rims are as wide as the screen's pixels.
    const float scale = Graphics::ScreenScale();
    const Rect inPixels{area.X * scale, area.Y * scale, area.Width * scale, area.Height * scale};
    // Compared in pixels, so a new screen scale also makes the mesh anew: 100 units become 200
    // pixels when the scale goes from 1 to 2.
    if (!_made || _madeFor != inPixels) {
        _mesh.Clear();
        MakeMesh(_mesh);
        for (ChangesMesh* changer : Object().GetAll<ChangesMesh>()) changer->ChangeMesh(_mesh);
        _madeFor = inPixels;
        _made = true;
    }
    if (_mesh.Triangles.empty()) {
        painter.AddQuads(_mesh.Vertices, MeshPicture());
    } else {
        painter.AddTriangles(_mesh.Vertices, _mesh.Triangles, MeshPicture());
    }
}

}
