/*
 * Sorts triangles into a grid on the ground plane, so that a lookup by x and z reads a few cells
 * instead of the whole ground. The constructor measures the bounds, picks the cell size and fills
 * the grid once; nothing changes it afterwards. HeightAt and Around turn their place into cells
 * with CellsOf, which the filling uses too, so a triangle is found wherever its bounding rectangle
 * reaches.
 */
#include "platform/navigation/Ground.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

namespace Platform {

Ground::Ground(std::vector<glm::vec3> points) : _points(std::move(points)) {
    const size_t triangles = _points.size() / 3;
    if (triangles) _lowest = _highest = _points[0];
    for (const glm::vec3& p : _points) {
        _lowest = glm::min(_lowest, p);
        _highest = glm::max(_highest, p);
    }
    const glm::vec3 size = _highest - _lowest;
    // About one triangle a cell.
    const float even = std::sqrt(size.x * size.z / static_cast<float>(triangles + 1));
    // The first term keeps small or empty ground from giving cells of no size, and the last holds
    // the grid to at most 4097 columns and rows. Ground of 100 by 100 with 9999 triangles gets
    // sqrt(10000 / 10000) = 1 unit a cell.
    _cell = std::max({0.25f, even, std::max(size.x, size.z) / 4096});
    _columns = static_cast<int>(size.x / _cell) + 1;
    _rows = static_cast<int>(size.z / _cell) + 1;

    const auto eachCell = [&](auto&& take) {
        for (size_t t = 0; t < triangles; ++t) {
            const glm::vec3* p = &_points[t * 3];
            const glm::vec3 low = glm::min(glm::min(p[0], p[1]), p[2]);
            const glm::vec3 high = glm::max(glm::max(p[0], p[1]), p[2]);
            const Cells cells = CellsOf(low.x, low.z, high.x, high.z);
            for (int z = cells.minZ; z <= cells.maxZ; ++z)
                for (int x = cells.minX; x <= cells.maxX; ++x) take(z * _columns + x, static_cast<int>(t));
        }
    };
    _begins.assign(static_cast<size_t>(_columns) * _rows + 1, 0);
    // Counts one place further on, so that the running sum turns counts of 2, 0 and 3 into the
    // beginnings 0, 2, 2 and 5.
    eachCell([&](int cell, int) { ++_begins[cell + 1]; });
    for (size_t i = 1; i < _begins.size(); ++i) _begins[i] += _begins[i - 1];
    _triangles.resize(_begins.back());
    std::vector<int> next(_begins.begin(), _begins.end() - 1);
    eachCell([&](int cell, int triangle) { _triangles[next[cell]++] = triangle; });
}

Ground::Cells Ground::CellsOf(float minX, float minZ, float maxX, float maxZ) const {
    const auto cell = [&](float offset, int count) {
        // Clamps before the cast, so a place far outside falls into an edge cell and does not
        // overflow the int.
        return static_cast<int>(std::clamp(std::floor(offset / _cell), 0.0f, static_cast<float>(count - 1)));
    };
    return {cell(minX - _lowest.x, _columns), cell(minZ - _lowest.z, _rows), cell(maxX - _lowest.x, _columns),
            cell(maxZ - _lowest.z, _rows)};
}

float Ground::HeightAt(float x, float z, float near, float reach) const {
    float best = near, bestOff = reach;
    const Cells cells = CellsOf(x, z, x, z);
    const int cell = cells.minZ * _columns + cells.minX;
    for (int i = _begins[cell]; i < _begins[cell + 1]; ++i) {
        const glm::vec3* p = &_points[_triangles[i] * 3];
        const glm::vec3 u = p[1] - p[0], v = p[2] - p[0];
        // Twice the area as seen from above: walls have none, ceilings a negative one.
        const float area = u.z * v.x - u.x * v.z;
        if (area <= 0) continue;
        const float px = x - p[0].x, pz = z - p[0].z;
        const float b = (pz * v.x - px * v.z) / area, c = (u.z * px - u.x * pz) / area;
        constexpr float Edge = 1e-4f;
        // A point on a shared edge passes in both triangles despite rounding; without the slack it
        // could fall between them.
        if (b < -Edge || c < -Edge || b + c > 1 + Edge) continue;
        const float height = p[0].y + b * u.y + c * v.y, off = std::abs(height - near);
        if (off > bestOff) continue;
        bestOff = off;
        best = height;
    }
    return best;
}

std::vector<glm::vec3> Ground::Around(float minX, float minZ, float maxX, float maxZ) const {
    const Cells cells = CellsOf(minX, minZ, maxX, maxZ);
    std::vector<int> found;
    for (int z = cells.minZ; z <= cells.maxZ; ++z) {
        // The cells of one row lie side by side.
        const int row = z * _columns;
        found.insert(found.end(), _triangles.begin() + _begins[row + cells.minX],
                     _triangles.begin() + _begins[row + cells.maxX + 1]);
    }
    // A triangle lies in each cell that its bounding rectangle touches, so it can turn up several
    // times.
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    std::vector<glm::vec3> points;
    points.reserve(found.size() * 3);
    for (const int t : found)
        points.insert(points.end(), _points.begin() + t * 3, _points.begin() + t * 3 + 3);
    return points;
}

}
