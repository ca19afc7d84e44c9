#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Rect.h"
#include "platform/drawing/RoundRect.h"
#include "platform/drawing/View.h"

namespace Platform {

class Material;
class PropertyBlock;
class Texture;
namespace Gl {
enum class Stencil : uint8_t;
}

// What a canvas shows: elements one on top of the other. They reach the device in few calls, because elements
// that look alike and have nothing of another kind between them are joined. A list that does not change is
// drawn again without being sent again.
class DrawList {
  public:
    // Eight bits a channel, red lowest.
    static uint32_t Pack(const Color& color);

    struct Vertex {
        glm::vec3 Position;
        glm::vec2 TexCoord;
        uint32_t Color = 0xffffffff;
        glm::vec2 TexCoord2 = {};
    };

    struct Brush {
        // None is plain white.
        std::shared_ptr<Texture> Picture = nullptr;
        // None draws the picture times the vertex colour. Changes to the material show without a new list.
        std::shared_ptr<const Material> Look = nullptr;
        // What lies outside is cut away.
        const Rect* Clip = nullptr;
        // With a clip: the corners of this too, smoothly.
        const RoundRect* Corners = nullptr;
    };

    DrawList();
    DrawList(const DrawList&) = delete;
    ~DrawList();

    void Clear();

    // One element of quads, four corners each, in order around it.
    void AddQuads(std::span<const Vertex> corners, const Brush& brush);
    // One element of triangles, three indices each.
    void Add(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, const Brush& brush);
    void AddRect(const Rect& place, const Color& color, const Brush& brush,
                 const Rect& texCoords = {0, 0, 1, 1});

    // What is added until EndMask shows only where these quads do. Masks may stand in masks. The target needs
    // depth bits.
    void BeginMask(std::span<const Vertex> corners, const Brush& brush, bool show);
    void EndMask();

    bool IsEmpty() const { return _count == 0; }
    int DrawCalls() const { return int(_count); }

    // In the active target.
    void Draw(const View& view, const glm::mat4& place = glm::mat4(1), const PropertyBlock* block = nullptr);
    // In its pixels, from the lower left.
    void Draw();

  private:
    struct Batch;
    struct OpenMask;

    std::span<const uint32_t> TrianglesOf(std::span<const Vertex> quads);
    Batch& BatchFor(const Rect& bounds, const Brush& brush);
    Batch& NewBatch(const Brush& brush, Gl::Stencil stencil);
    void Append(Batch& batch, std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                const Rect* clip, const RoundRect* corners = nullptr);
    void AppendShape(Batch& batch, std::span<const Vertex> shape);
    void AppendRounded(Batch& batch, std::vector<Vertex>& shape, const RoundRect& corners);
    void Send();

    std::vector<Vertex> _vertices;
    // The first _count are in use; the others keep their memory.
    std::vector<Batch> _batches;
    size_t _count = 0;
    // Elements do not move before this one.
    size_t _barrier = 0;
    std::vector<OpenMask> _masks;
    std::vector<uint32_t> _quadTriangles;
    bool _sent = false;
    uint32_t _array = 0, _vertexBuffer = 0, _indexBuffer = 0;
};

}
