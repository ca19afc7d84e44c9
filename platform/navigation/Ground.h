#pragma once

#include <glm/vec3.hpp>
#include <vector>

namespace Platform {

// The triangles that one walks on, found by place. They run clockwise when seen from above.
class Ground {
  public:
    // Three points a triangle.
    explicit Ground(std::vector<glm::vec3> points);

    glm::vec3 Lowest() const { return _lowest; }
    glm::vec3 Highest() const { return _highest; }

    // The height at (x, z) that is closest to `near`; `near` itself where none is within `reach` of it.
    float HeightAt(float x, float z, float near, float reach) const;

    // The points of every triangle that may touch this part of the ground plane.
    std::vector<glm::vec3> Around(float minX, float minZ, float maxX, float maxZ) const;

  private:
    struct Cells {
        int minX, minZ, maxX, maxZ;
    };
    Cells CellsOf(float minX, float minZ, float maxX, float maxZ) const;

    std::vector<glm::vec3> _points;
    glm::vec3 _lowest{0}, _highest{0};
    float _cell = 1;
    int _columns = 1, _rows = 1;
    // The triangles of cell i are _triangles[_begins[i]] up to _triangles[_begins[i + 1]].
    std::vector<int> _begins, _triangles;
};

}
