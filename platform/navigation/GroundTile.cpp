/*
 * Turns the ground's triangles into tiles of walkable floor with Recast, and these into polygon
 * data for Detour. The work is split in two: BuildGroundTiles does the part that depends on the
 * ground and the body alone, and BuildTileData cuts obstacles out of a copy of one floor and makes
 * the polygons, so it can be repeated when obstacles change. GroundScale fixes the origin and the
 * cell sizes that both halves and HeightAt must share. Failure shows as an empty list or as data
 * without bytes.
 */
#include "platform/navigation/GroundTile.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>
#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <memory>

namespace Platform {

namespace {

constexpr unsigned char NoHeight = 0xff;

// The slack absorbs rounding: a radius of 0.5 in cells of 0.5 / 3 may come out a hair above 3 and
// must give 3 cells, not 4.
int CellsUp(float length, float cell) { return static_cast<int>(std::ceil(length / cell - 0.01f)); }

template <class T>
auto Held(T* made, void (*release)(T*)) {
    return std::unique_ptr<T, void (*)(T*)>(made, release);
}

// Recast takes x, y and z as they are: a triangle that runs clockwise in the game's left-handed world has
// the same numbers as one that runs the other way round in a right-handed world, and faces up in both.
std::vector<unsigned char> WalkableTriangles(const std::vector<glm::vec3>& points) {
    const float steepest = glm::cos(glm::radians(45.0f));
    std::vector<unsigned char> areas(points.size() / 3);
    for (size_t t = 0; t < areas.size(); ++t) {
        const glm::vec3* p = &points[t * 3];
        const glm::vec3 normal = glm::cross(p[1] - p[0], p[2] - p[0]);
        // Comparing against the length spares a division, so a triangle without area gives 0 > 0
        // and is not walkable.
        areas[t] = normal.y > steepest * glm::length(normal) ? RC_WALKABLE_AREA : RC_NULL_AREA;
    }
    return areas;
}

// Polygons reach up to a cell beyond the floor that they stand for: there its height goes on.
void SpreadHeights(std::vector<unsigned char>& heights) {
    constexpr int Side = GroundScale::CellsATile;
    for (int pass = 0; pass < 2; ++pass) {
        // Each pass reads a copy, so heights move one cell a pass; two passes also reach the
        // diagonal neighbour. The fixed side means that a layer has to be 64 by 64 cells.
        const std::vector<unsigned char> before = heights;
        for (int i = 0; i < Side * Side; ++i) {
            if (before[i] != NoHeight) continue;
            const int x = i % Side, z = i / Side;
            for (const int beside : {x > 0 ? i - 1 : i, x < Side - 1 ? i + 1 : i, z > 0 ? i - Side : i,
                                     z < Side - 1 ? i + Side : i})
                if (before[beside] != NoHeight) heights[i] = before[beside];
        }
    }
}

// Makes the cells unwalkable whose middle lies within the turned box, grown by the body's radius.
// With a half width of 1 and a radius of 0.5, a middle up to 1.5 away along the box's own axis
// goes. Each offset is turned into the box's frame, so that the test there is a plain comparison.
void TakeOut(const NavigationMesh::Obstacle& obstacle, const AgentType& type, const GroundScale& scale,
             dtTileCacheLayer& layer) {
    const float turn = glm::radians(obstacle.Turn), cosine = std::cos(turn), sine = std::sin(turn);
    const glm::vec3 half = obstacle.Size * 0.5f;
    // Where the middle of a body would be, when any part of it touched the box.
    const float reachX = half.x + type.Radius, reachZ = half.z + type.Radius;
    // A floor beneath the box counts when a body standing there would reach into it, and one above
    // it up to a step's height over its top.
    const float bottom = obstacle.Center.y - half.y - type.Height,
                top = obstacle.Center.y + half.y + type.Climb;
    const float* corner = layer.header->bmin;
    for (int z = 0; z < layer.header->height; ++z)
        for (int x = 0; x < layer.header->width; ++x) {
            const int cell = z * layer.header->width + x;
            const float offX = corner[0] + (x + 0.5f) * scale.Cell - obstacle.Center.x;
            const float offZ = corner[2] + (z + 0.5f) * scale.Cell - obstacle.Center.z;
            const float height = corner[1] + layer.heights[cell] * scale.CellHeight;
            if (std::abs(offX * cosine - offZ * sine) <= reachX &&
                std::abs(offX * sine + offZ * cosine) <= reachZ && height >= bottom && height <= top)
                layer.areas[cell] = DT_TILECACHE_NULL_AREA;
        }
}

}

GroundScale::GroundScale(const AgentType& type, const Ground& ground) : Origin(ground.Lowest()) {
    const glm::vec3 size = ground.Highest() - ground.Lowest();
    // A triangle gone astray far outside must not make millions of cells.
    constexpr int MostTiles = 64;
    // The 1 taken off keeps the longest side to 4095 cells, thus 63 whole tiles and one begun: 64,
    // where 4096 would give 65. A radius of 0.5 on small ground gives cells of about 0.167 and
    // tiles of 10.7 units.
    Cell = std::max({type.Radius / 3, 0.05f, std::max(size.x, size.z) / (MostTiles * CellsATile - 1)});
    CellHeight = Cell / 2;
    Columns = static_cast<int>(size.x / (Cell * CellsATile)) + 1;
    Rows = static_cast<int>(size.z / (Cell * CellsATile)) + 1;
}

float GroundTile::HeightAt(float x, float z, const GroundScale& scale) const {
    const auto cell = [&](float offset) {
        // A polygon's far edge lies at an offset of 64 cells, one past the last, so the index is
        // clamped.
        return std::clamp(static_cast<int>(offset / scale.Cell), 0, GroundScale::CellsATile - 1);
    };
    const int height = Heights[cell(z - Header.bmin[2]) * GroundScale::CellsATile + cell(x - Header.bmin[0])];
    // A cell still without a height after the spreading answers with the top of the floor's range.
    return Header.bmin[1] + (height == NoHeight ? Header.hmax - Header.hmin : height) * scale.CellHeight;
}

std::vector<GroundTile> BuildGroundTiles(const Ground& ground, const AgentType& type,
                                         const GroundScale& scale, int column, int row) {
    // Radius and height are rounded up and the climb down, which errs towards less walkable
    // ground. The border takes in ground of the neighbours, so that the filters and the erosion
    // see past the tile's edge; with a radius of 3 cells it is 6, and the grid is 76 cells wide.
    const int radius = CellsUp(type.Radius, scale.Cell), border = radius + 3;
    const int height = std::max(3, CellsUp(type.Height, scale.CellHeight));
    const int climb = static_cast<int>(type.Climb / scale.CellHeight);
    const int side = GroundScale::CellsATile + border * 2;
    const float length = GroundScale::CellsATile * scale.Cell, margin = border * scale.Cell;

    float low[3] = {scale.Origin.x + column * length - margin, 0, scale.Origin.z + row * length - margin};
    float high[3] = {low[0] + side * scale.Cell, 0, low[2] + side * scale.Cell};
    const std::vector<glm::vec3> points = ground.Around(low[0], low[2], high[0], high[2]);
    if (points.empty()) return {};
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &glm::vec3::y);
    // Cells of neighbouring tiles lie at the same heights.
    low[1] = scale.Origin.y + std::floor((lowest.y - scale.Origin.y) / scale.CellHeight) * scale.CellHeight;
    high[1] = highest.y + type.Height;

    rcContext context(false);
    const auto solid = Held(rcAllocHeightfield(), rcFreeHeightField);
    const auto open = Held(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    const auto layers = Held(rcAllocHeightfieldLayerSet(), rcFreeHeightfieldLayerSet);
    const std::vector<unsigned char> walkable = WalkableTriangles(points);
    if (!rcCreateHeightfield(&context, *solid, side, side, low, high, scale.Cell, scale.CellHeight) ||
        !rcRasterizeTriangles(&context, &points[0].x, walkable.data(), static_cast<int>(walkable.size()),
                              *solid, climb))
        return {};
    // The order matters: this filter makes low steps walkable again, and the ledge filter must
    // still judge them afterwards.
    rcFilterLowHangingWalkableObstacles(&context, climb, *solid);
    rcFilterLedgeSpans(&context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);
    // Erosion pulls the walkable area back by the radius, so the polygons hold where a body's
    // middle may be and a path needs no further clearance. The layers then part floors that lie
    // above one another, since a tile keeps one height a cell, and leave out the border.
    if (!rcBuildCompactHeightfield(&context, height, climb, *solid, *open) ||
        !rcErodeWalkableArea(&context, radius, *open) ||
        !rcBuildHeightfieldLayers(&context, *open, border, height, *layers))
        return {};

    std::vector<GroundTile> tiles;
    for (int i = 0; i < layers->nlayers; ++i) {
        const rcHeightfieldLayer& layer = layers->layers[i];
        GroundTile& tile = tiles.emplace_back();
        tile.Header = {.magic = DT_TILECACHE_MAGIC,
                       .version = DT_TILECACHE_VERSION,
                       .tx = column,
                       .ty = row,
                       .tlayer = i,
                       .bmin = {layer.bmin[0], layer.bmin[1], layer.bmin[2]},
                       .bmax = {layer.bmax[0], layer.bmax[1], layer.bmax[2]},
                       .hmin = static_cast<unsigned short>(layer.hmin),
                       .hmax = static_cast<unsigned short>(layer.hmax),
                       .width = static_cast<unsigned char>(layer.width),
                       .height = static_cast<unsigned char>(layer.height),
                       .minx = static_cast<unsigned char>(layer.minx),
                       .maxx = static_cast<unsigned char>(layer.maxx),
                       .miny = static_cast<unsigned char>(layer.miny),
                       .maxy = static_cast<unsigned char>(layer.maxy)};
        const int cells = layer.width * layer.height;
        tile.Heights.assign(layer.heights, layer.heights + cells);
        tile.Areas.assign(layer.areas, layer.areas + cells);
        tile.Connections.assign(layer.cons, layer.cons + cells);
        SpreadHeights(tile.Heights);
    }
    return tiles;
}

TileData BuildTileData(const GroundTile& tile, unsigned number, const AgentType& type,
                       const GroundScale& scale, std::span<const NavigationMesh::Obstacle> obstacles,
                       std::span<const NavigationMesh::Link> links) {
    // The builder writes into all of it.
    GroundTile copy = tile;
    std::vector<unsigned char> regions(tile.Areas.size());
    dtTileCacheLayer layer{.header = &copy.Header,
                           .regCount = 0,
                           .heights = copy.Heights.data(),
                           .areas = copy.Areas.data(),
                           .cons = copy.Connections.data(),
                           .regs = regions.data()};
    // Has to come before the regions, which grow only over cells that are still walkable.
    for (const NavigationMesh::Obstacle& obstacle : obstacles) TakeOut(obstacle, type, scale, layer);

    dtTileCacheAlloc memory;
    // Frees both sets on each way out; the allocator is declared earlier and so outlives them.
    struct Outlines {
        dtTileCacheAlloc& memory;
        dtTileCacheContourSet* contours = dtAllocTileCacheContourSet(&memory);
        dtTileCachePolyMesh* polygons = dtAllocTileCachePolyMesh(&memory);
        ~Outlines() {
            dtFreeTileCacheContourSet(&memory, contours);
            dtFreeTileCachePolyMesh(&memory, polygons);
        }
    } made{memory};
    const int climb = static_cast<int>(type.Climb / scale.CellHeight);
    // How far an outline may stray from the stepped edge of the cells, in cells.
    constexpr float Simplify = 1.3f;
    if (dtStatusFailed(dtBuildTileCacheRegions(&memory, layer, climb)) ||
        dtStatusFailed(dtBuildTileCacheContours(&memory, layer, climb, Simplify, *made.contours)) ||
        dtStatusFailed(dtBuildTileCachePolyMesh(&memory, *made.contours, *made.polygons)) ||
        !made.polygons->npolys)
        return {};

    const size_t count = links.size();
    const std::vector<float> reach(count, scale.Cell * 2);
    // Ones for polygons and links alike, until the mesh's Join puts island numbers in their place.
    const std::vector<unsigned short> flags(std::max<size_t>(count, made.polygons->npolys), 1);
    const std::vector<unsigned char> areas(count, 0), bothWays(count, DT_OFFMESH_CON_BIDIR);
    const std::vector<unsigned> ids(count, 0);

    dtNavMeshCreateParams params{};
    params.verts = made.polygons->verts;
    params.vertCount = made.polygons->nverts;
    params.polys = made.polygons->polys;
    params.polyFlags = flags.data();
    params.polyAreas = made.polygons->areas;
    params.polyCount = made.polygons->npolys;
    params.nvp = DT_VERTS_PER_POLYGON;
    // Detour reads six floats a link, so Link has to stay two points in a row. Without links there
    // is no first one to point at.
    params.offMeshConVerts = count ? &links[0].Start.x : nullptr;
    params.offMeshConRad = reach.data();
    params.offMeshConFlags = flags.data();
    params.offMeshConAreas = areas.data();
    params.offMeshConDir = bothWays.data();
    params.offMeshConUserID = ids.data();
    params.offMeshConCount = static_cast<int>(count);
    // Comes back in the tile's header, by which NavigationMesh finds the floor that a polygon
    // belongs to.
    params.userId = number;
    params.tileX = tile.Header.tx;
    params.tileY = tile.Header.ty;
    params.tileLayer = tile.Header.tlayer;
    std::copy_n(tile.Header.bmin, 3, params.bmin);
    std::copy_n(tile.Header.bmax, 3, params.bmax);
    params.walkableHeight = type.Height;
    params.walkableRadius = type.Radius;
    params.walkableClimb = type.Climb;
    params.cs = scale.Cell;
    params.ch = scale.CellHeight;
    params.buildBvTree = true;

    TileData data;
    // Detour allocates the bytes, and the caller owns them until a mesh takes them over.
    if (!dtCreateNavMeshData(&params, &data.Bytes, &data.Size)) return {};
    return data;
}

}
