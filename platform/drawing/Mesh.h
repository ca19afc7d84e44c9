#pragma once

#include <array>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "platform/core/Bounds.h"
#include "platform/core/Color.h"
#include "platform/core/Identified.h"

namespace Platform {

// The bones that move a vertex, by their place in the renderer's list, and how much each does.
struct BoneWeight {
    std::array<int32_t, 4> Bones{};
    std::array<float, 4> Weights{};
};

// Triangles for one or several materials. The lists may be changed at will; Upload makes the change show. A
// list with something for each vertex is as long as Vertices or empty.
class Mesh : public Identified {
  public:
    static constexpr int MostBones = 64;

    std::string Name;
    std::vector<glm::vec3> Vertices;
    std::vector<glm::vec3> Normals;
    std::vector<glm::vec2> TexCoords;
    std::vector<glm::vec2> TexCoords2;
    std::vector<Color> Colors;
    std::vector<BoneWeight> BoneWeights;
    // From the mesh to each bone at rest.
    std::vector<glm::mat4> BindPoses;
    // Three indices a triangle, clockwise seen from its front.
    std::vector<std::vector<int32_t>> SubMeshes;
    Bounds3 Bounds;

    Mesh() = default;
    Mesh(const Mesh&) = delete;
    ~Mesh();

    void RecalculateBounds();
    void RecalculateNormals();
    // Throws when lists do not fit each other.
    void Check() const;
    // Checks first, and changes nothing when that throws.
    void Upload();

    bool IsSkinned() const { return !BoneWeights.empty() && !BindPoses.empty(); }

    // For renderers: whether no corner's colour is see-through.
    bool IsSolid();
    // For renderers: sends the triangles, ready or not.
    void Draw(int subMesh);

  private:
    struct Part {
        int32_t Count;
        size_t First;
    };
    std::vector<Part> _parts;
    bool _solid = true;
    uint32_t _array = 0, _vertexBuffer = 0, _indexBuffer = 0;
};

}
