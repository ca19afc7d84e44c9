#pragma once

#include <glm/mat4x4.hpp>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Color.h"
#include "platform/drawing/DrawList.h"

namespace Platform {

// Takes what one graphic draws, in its own places, to the draw list of its canvas.
class CanvasPainter {
  public:
    struct Setting {
        // To the canvas.
        glm::mat4 Place{1};
        // It neither turns nor scales.
        bool OnlyMoved = false;
        Platform::Color Tint{1};
        const Rect* Clip = nullptr;
        const RoundRect* Corners = nullptr;
        std::shared_ptr<const Material> Look;
        // The canvas's corner, and its scale.
        glm::vec2 LowerLeft{};
        float PixelsPerUnit = 1;
        // Its shape is a mask for what follows, and may be seen itself.
        bool IsMask = false, ShowMask = false;
    };
    CanvasPainter(DrawList& list, Setting setting);

    // Four corners each.
    void AddQuads(std::span<const DrawList::Vertex> corners, const std::shared_ptr<Texture>& picture);
    void AddTriangles(std::span<const DrawList::Vertex> vertices, std::span<const uint32_t> triangles,
                      const std::shared_ptr<Texture>& picture);
    // Without the look of the graphic.
    void AddPlainQuads(std::span<const DrawList::Vertex> corners, const std::shared_ptr<Texture>& picture);
    // Shown in the very pixels for which it was made, if nothing turns or scales it.
    void AddSharpQuads(std::span<const DrawList::Vertex> corners, const std::shared_ptr<Texture>& picture);

  private:
    std::span<const DrawList::Vertex> Move(std::span<const DrawList::Vertex> vertices,
                                           const glm::vec3& origin);
    void AddMovedQuads(std::span<const DrawList::Vertex> corners, const std::shared_ptr<Texture>& picture);

    DrawList& _list;
    Setting _setting;
};

}
