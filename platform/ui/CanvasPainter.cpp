/*
 * Moves a graphic's vertices to their place on the canvas, tints them and adds them to the draw
 * list with clip, corners and look. The public methods pass through Move, and all but the plain
 * quads then honour the mask setting. If the graphic is a mask, its first such batch begins the
 * mask and later ones are drawn normally.
 */
#include "platform/ui/CanvasPainter.h"

#include <cmath>
#include <utility>

namespace Platform {

namespace {

// Multiplies byte by byte, rounds and caps at 255: 255 times 0.5 gives 128, and 200 times 2 gives
// 255.
uint32_t Times(uint32_t color, const glm::vec4& tint) {
    uint32_t product = 0;
    for (int i = 0; i < 4; ++i)
        product |= uint32_t(std::min(float(color >> (i * 8) & 255) * tint[i], 255.0f) + 0.5f) << (i * 8);
    return product;
}

}

CanvasPainter::CanvasPainter(DrawList& list, Setting setting) : _list(list), _setting(std::move(setting)) {}

// The result lies in one buffer shared by all painters and holds only until the next call, so it
// must be used up before that.
std::span<const DrawList::Vertex> CanvasPainter::Move(std::span<const DrawList::Vertex> vertices,
                                                      const glm::vec3& origin) {
    static std::vector<DrawList::Vertex> moved;
    moved.assign(vertices.begin(), vertices.end());
    if (_setting.OnlyMoved) {
        for (auto& vertex : moved) vertex.Position += origin;
    } else {
        const glm::mat3 turn(_setting.Place);
        for (auto& vertex : moved) vertex.Position = turn * vertex.Position + origin;
    }
    if (_setting.Tint != Color(1)) {
        // Most graphics have one colour.
        uint32_t last = 0, product = 0;
        // Starting with 0 for both is right, as colour 0 stays 0 under a tint.
        for (auto& vertex : moved) {
            if (vertex.Color != last) product = Times(last = vertex.Color, _setting.Tint);
            vertex.Color = product;
        }
    }
    return moved;
}

void CanvasPainter::AddQuads(std::span<const DrawList::Vertex> corners,
                             const std::shared_ptr<Texture>& picture) {
    AddMovedQuads(Move(corners, _setting.Place[3]), picture);
}

void CanvasPainter::AddPlainQuads(std::span<const DrawList::Vertex> corners,
                                  const std::shared_ptr<Texture>& picture) {
    _list.AddQuads(Move(corners, _setting.Place[3]), {picture, nullptr, _setting.Clip, _setting.Corners});
}

void CanvasPainter::AddMovedQuads(std::span<const DrawList::Vertex> corners,
                                  const std::shared_ptr<Texture>& picture) {
    const DrawList::Brush brush{picture, _setting.Look, _setting.Clip, _setting.Corners};
    if (!std::exchange(_setting.IsMask, false)) return _list.AddQuads(corners, brush);
    _list.BeginMask(corners, brush, _setting.ShowMask);
}

void CanvasPainter::AddTriangles(std::span<const DrawList::Vertex> vertices,
                                 std::span<const uint32_t> triangles,
                                 const std::shared_ptr<Texture>& picture) {
    const auto moved = Move(vertices, _setting.Place[3]);
    if (!_setting.IsMask)
        return _list.Add(moved, triangles, {picture, _setting.Look, _setting.Clip, _setting.Corners});
    std::vector<DrawList::Vertex> quads;
    // A mask takes quads, so each triangle repeats its last corner, and the second half of the
    // quad has no area.
    for (size_t i = 0; i + 2 < triangles.size(); i += 3)
        for (const size_t corner : {i, i + 1, i + 2, i + 2}) quads.push_back(moved[triangles[corner]]);
    AddMovedQuads(quads, picture);
}

void CanvasPainter::AddSharpQuads(std::span<const DrawList::Vertex> corners,
                                  const std::shared_ptr<Texture>& picture) {
    glm::vec3 origin = _setting.Place[3];
    if (_setting.OnlyMoved) {
        for (int i = 0; i < 2; ++i) {
            // Rounds in whole pixels from the canvas's corner: with 2 pixels per unit and the
            // corner at 0, 10.3 is 20.6 pixels, becomes 21 and ends at 10.5.
            const float pixel = (origin[i] - _setting.LowerLeft[i]) * _setting.PixelsPerUnit;
            origin[i] = std::round(pixel) / _setting.PixelsPerUnit + _setting.LowerLeft[i];
        }
    }
    AddMovedQuads(Move(corners, origin), picture);
}

}
