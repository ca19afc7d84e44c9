/*
 * Answers where the ground is and how to get from one place to another, on a Detour mesh made of
 * the floors that BuildGroundTiles finds. The constructor builds the floors, snaps the links to
 * the result and builds again the floors on which links start. Join has to follow a round of
 * builds, because it numbers the connected islands and sets up the query that Nearest,
 * SeesStraight and Walk use. FindPath picks its goal on the island of the start, tries the
 * straight line and otherwise lets Walk search. SetObstacles rebuilds the tiles that a changed box
 * may touch and raises the version.
 */
#include "platform/navigation/NavigationMesh.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>
#include <algorithm>
#include <bit>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/navigation/GroundTile.h"

namespace Platform {

namespace {

// How far from the point that a path is asked for ground may be.
constexpr float NearTheGoal = 5;
constexpr float UnderTheFeet = 1;
// A point this close to the edge of a polygon lies on it: what was once a place stays one.
constexpr float OnTheEdge = 1e-3f;

}

struct NavigationMesh::Tiles {
    // A point on a polygon of Detour's mesh. Polygons that are connected carry the same number as their
    // flags.
    struct Place {
        dtPolyRef Polygon = 0;
        unsigned short Island = 0;
        glm::vec3 Point{0};
        float Distance = Everywhere;
        // What the search goes by: above or below a place one is as near as beside it, up to a step's height.
        float Rank = Everywhere;

        bool operator<(const Place& other) const {
            // Places of equal rank, such as two floors within a step's height, are told apart by
            // the real distance.
            return Rank != other.Rank ? Rank < other.Rank : Distance < other.Distance;
        }
        bool IsHere() const { return Rank == 0; }
    };

    Tiles(const AgentType& type, std::vector<glm::vec3> triangles)
        : Type(type), Surface(std::move(triangles)), Scale(type, Surface) {}

    void Build(unsigned number);
    void Join();
    Place PlaceOn(const dtMeshTile& tile, const dtPoly& polygon, dtPolyRef reference, glm::vec3 point,
                  float nearest = Everywhere) const;
    Place Nearest(glm::vec3 point, float radius, unsigned short island = 0) const;
    bool SeesStraight(const Place& from, const Place& to) const;
    bool IsLink(dtPolyRef reference) const;
    void Walk(const Place& from, const Place& to, NavigationPath& path) const;

    // Members are made in the order of declaration, and Scale is worked out from Surface, so these
    // three have to keep theirs.
    const AgentType Type;
    const Ground Surface;
    const GroundScale Scale;
    // Floors, References and Links share one index, which is also the number that a tile carries
    // as its user id.
    std::vector<GroundTile> Floors;
    std::vector<dtTileRef> References;
    std::vector<std::vector<Link>> Links;
    std::vector<Obstacle> Obstacles;
    dtNavMesh Mesh;
    dtNavMeshQuery Query;
    dtQueryFilter Filter;
    // Room for the search, kept so that it allocates nothing.
    mutable std::vector<dtPolyRef> Polygons;
    // Const methods overwrite these as well as Polygons, so two searches on one mesh must not run
    // at the same time.
    mutable std::vector<glm::vec3> Corners;
    mutable std::vector<unsigned char> CornerFlags;
};

namespace {

// Keeps the best place among the polygons that a search comes across.
template <class Tiles, class Place>
struct NearestPlace : dtPolyQuery {
    NearestPlace(const Tiles& tiles, glm::vec3 point, float radius, unsigned short island)
        : tiles(tiles), point(point), radius(radius), island(island) {}

    void process(const dtMeshTile* tile, dtPoly** polygons, dtPolyRef* references, int count) override {
        for (int i = 0; i < count; ++i) {
            // An island of 0 takes in all of them, as Join numbers from 1.
            if (island && polygons[i]->flags != island) continue;
            // The best distance so far lets PlaceOn give up early on polygons beside the point:
            // their rank is their distance, so one farther off can't win.
            const Place place = tiles.PlaceOn(*tile, *polygons[i], references[i], point, best.Distance);
            if (place.Distance <= radius && place < best) best = place;
        }
    }

    const Tiles& tiles;
    const glm::vec3 point;
    const float radius;
    const unsigned short island;
    Place best;
};

}

void NavigationMesh::Tiles::Build(unsigned number) {
    const GroundTile& floor = Floors[number];
    dtTileRef& reference = References[number];
    // The old tile goes first, as Detour takes only one tile for a column, row and layer.
    if (reference) Mesh.removeTile(reference, nullptr, nullptr);
    reference = 0;
    const TileData data = BuildTileData(floor, number, Type, Scale, Obstacles, Links[number]);
    if (!data.Bytes) return;
    const int polygons = reinterpret_cast<const dtMeshHeader*>(data.Bytes)->polyCount;
    // A polygon's index has to fit into the bits that the constructor left for it.
    if (polygons > Mesh.getParams()->maxPolys ||
        dtStatusFailed(Mesh.addTile(data.Bytes, data.Size, DT_TILE_FREE_DATA, 0, &reference))) {
        Log::Error("The ground is too jagged to walk on at (" + std::to_string(floor.Header.bmin[0]) + ", " +
                   std::to_string(floor.Header.bmin[2]) + ")");
        // Detour takes the bytes over only when it accepts the tile.
        dtFree(data.Bytes);
    }
}

// Numbers the islands: two places with one number have a way between them.
void NavigationMesh::Tiles::Join() {
    const dtNavMesh& mesh = Mesh;
    int polygons = 0;
    const auto each = [&](auto&& take) {
        for (int t = 0; t < mesh.getMaxTiles(); ++t)
            if (const dtMeshTile* tile = mesh.getTile(t); tile->header)
                for (int i = 0; i < tile->header->polyCount; ++i) take(*tile, i);
    };
    each([&](const dtMeshTile& tile, int i) {
        // Cleared first, since 0 marks a polygon that has not been reached yet.
        tile.polys[i].flags = 0;
        ++polygons;
    });
    unsigned short island = 0;
    std::vector<dtPolyRef> open;
    each([&](const dtMeshTile& first, int i) {
        if (first.polys[i].flags) return;
        // Stops at 65535: islands beyond that share the last number.
        if (island < std::numeric_limits<unsigned short>::max()) ++island;
        first.polys[i].flags = island;
        open.push_back(mesh.getPolyRefBase(&first) | static_cast<dtPolyRef>(i));
        while (!open.empty()) {
            const dtMeshTile* tile;
            const dtPoly* polygon;
            mesh.getTileAndPolyByRefUnsafe(open.back(), &tile, &polygon);
            open.pop_back();
            for (unsigned link = polygon->firstLink; link != DT_NULL_LINK; link = tile->links[link].next) {
                const dtMeshTile* nextTile;
                const dtPoly* next;
                mesh.getTileAndPolyByRefUnsafe(tile->links[link].ref, &nextTile, &next);
                if (next->flags) continue;
                // Detour hands out the polygon as const; the tile's array leads to the same one
                // for writing. It is marked before it is pushed, so that it is pushed once.
                nextTile->polys[next - nextTile->polys].flags = island;
                open.push_back(tile->links[link].ref);
            }
        }
    });
    // A search may come to a polygon from two sides of a tile's border.
    const int nodes =
        std::min(65535, static_cast<int>(std::bit_ceil(static_cast<unsigned>(polygons * 2 + 64))));
    // Set up anew, because the number of polygons may have changed: 100 of them ask for 264 nodes
    // and get 512.
    Query.init(&Mesh, nodes);
    Polygons.resize(nodes);
}

// Finds the point of this polygon that is closest to the given one as seen from above, then its
// height. The floor's cell tells roughly how high that is, which picks the storey, and the
// triangles near it give the exact height.
NavigationMesh::Tiles::Place NavigationMesh::Tiles::PlaceOn(const dtMeshTile& tile, const dtPoly& polygon,
                                                            dtPolyRef reference, glm::vec3 point,
                                                            float nearest) const {
    float corners[DT_VERTS_PER_POLYGON * 3], offs[DT_VERTS_PER_POLYGON], along[DT_VERTS_PER_POLYGON];
    const int count = polygon.vertCount;
    for (int i = 0; i < count; ++i) dtVcopy(&corners[i * 3], &tile.verts[polygon.verts[i] * 3]);
    Place place{.Polygon = reference, .Island = polygon.flags, .Point = point};
    bool over = dtDistancePtPolyEdgesSqr(&point.x, corners, count, offs, along);
    if (!over) {
        const int edge = static_cast<int>(std::min_element(offs, offs + count) - offs);
        over = offs[edge] <= OnTheEdge * OnTheEdge;
        if (!over) {
            if (offs[edge] > nearest * nearest) return {};
            dtVlerp(&place.Point.x, &corners[edge * 3], &corners[(edge + 1) % count * 3], along[edge]);
        }
    }
    const float floor = Floors[tile.header->userId].HeightAt(place.Point.x, place.Point.z, Scale);
    // The floor rises by up to a cell's width within a cell.
    place.Point.y =
        Surface.HeightAt(place.Point.x, place.Point.z, floor, Type.Climb + Scale.Cell + Scale.CellHeight * 2);
    place.Distance = glm::distance(place.Point, point);
    // With a climb of 0.4, a point 0.3 above its floor has rank 0 and counts as here, and one 1
    // above has 0.6.
    place.Rank = over ? std::max(0.0f, place.Distance - Type.Climb) : place.Distance;
    return place;
}

// Looks in a growing square and ends once the best rank lies within its reach, for then nothing
// outside can be better. The reach goes 0.01, 0.5, 4, 32 while nothing is found; a find farther
// off than the reach sets the next reach to its rank, for one last look.
NavigationMesh::Tiles::Place NavigationMesh::Tiles::Nearest(glm::vec3 point, float radius,
                                                            unsigned short island) const {
    if (!std::isfinite(point.x + point.y + point.z)) return {};
    const glm::vec3 low = Surface.Lowest(), high = Surface.Highest();
    // Reaches past the far side of the ground, so the loop ends even for an unbounded radius.
    const float farthest = std::min(
        radius, glm::distance(point, glm::clamp(point, low, high)) + glm::distance(low, high) + Type.Height);
    NearestPlace<Tiles, Place> search(*this, point, radius, island);
    for (float reach = 0.01f;;
         reach = std::min(search.best.Polygon ? search.best.Rank : std::max(0.5f, reach * 8), farthest)) {
        const glm::vec3 from = glm::max(point - reach, low), to = glm::min(point + reach, high);
        if (from.x <= to.x && from.z <= to.z) {
            const glm::vec3 middle = (from + to) * 0.5f;
            // Floors are found by their polygons, whose corners tell little about the height between them.
            const float center[] = {middle.x, (low.y + high.y) * 0.5f, middle.z};
            const float half[] = {to.x - middle.x + OnTheEdge, high.y - low.y + Type.Height,
                                  to.z - middle.z + OnTheEdge};
            Query.queryPolygons(center, half, &Filter, &search);
        }
        if (search.best.Rank <= reach || reach >= farthest) return search.best;
    }
}

bool NavigationMesh::Tiles::SeesStraight(const Place& from, const Place& to) const {
    dtRaycastHit hit{};
    hit.path = Polygons.data();
    hit.maxPath = static_cast<int>(Polygons.size());
    if (dtStatusFailed(Query.raycast(from.Polygon, &from.Point.x, &to.Point.x, &Filter, 0, &hit)) ||
        hit.t <= 1 || !hit.pathCount)
        return false;
    // The ray looks from above: it may have ended on another floor.
    const dtPolyRef last = hit.path[hit.pathCount - 1];
    if (last == to.Polygon) return true;
    const dtMeshTile* tile;
    const dtPoly* polygon;
    Mesh.getTileAndPolyByRefUnsafe(last, &tile, &polygon);
    // A point on a shared border may have been given to the neighbour of the polygon in which the
    // ray ended, so this asks whether it lies on that polygon too. On another floor the height
    // differs and the answer is no.
    return PlaceOn(*tile, *polygon, last, to.Point).IsHere();
}

bool NavigationMesh::Tiles::IsLink(dtPolyRef reference) const {
    const dtMeshTile* tile;
    const dtPoly* polygon;
    Mesh.getTileAndPolyByRefUnsafe(reference, &tile, &polygon);
    return polygon->getType() == DT_POLYTYPE_OFFMESH_CONNECTION;
}

void NavigationMesh::Tiles::Walk(const Place& from, const Place& to, NavigationPath& path) const {
    int count = 0;
    Query.findPath(from.Polygon, to.Polygon, &from.Point.x, &to.Point.x, &Filter, Polygons.data(), &count,
                   static_cast<int>(Polygons.size()));
    // Read now, because the count and the flags below no longer tell which polygon comes second.
    const bool linkIsNext = count > 1 && IsLink(Polygons[1]);
    const int room = count * 2 + 2;
    Corners.resize(room);
    CornerFlags.resize(room);
    Query.findStraightPath(&from.Point.x, &to.Point.x, Polygons.data(), count, &Corners[0].x,
                           CornerFlags.data(), nullptr, &count, room);

    // Detour leaves out the start of a link on which one stands already.
    if (linkIsNext && count > 1 && !(CornerFlags[1] & DT_STRAIGHTPATH_OFFMESH_CONNECTION))
        path.LinkStarts.push_back(0);

    // The place before the last corner is remembered. If it sees the new corner, that one takes
    // the last one's place: with A, B, C and a clear line from A to C, B goes.
    Place before, last = from;
    for (int i = 1; i < count; ++i) {
        const bool ends = i == count - 1, link = CornerFlags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION;
        // Detour's corners lie on its flat polygons; this puts them on the ground.
        const Place corner = ends ? to : Nearest(Corners[i], Everywhere, from.Island);
        // A link's start and end have to stay: with a start at 1 and 3 corners, the last corner is
        // the landing, and 1 + 2 >= 3 holds.
        const bool besideLink = !path.LinkStarts.empty() && path.LinkStarts.back() + 2 >= path.Corners.size();
        if (ends || glm::distance(corner.Point, last.Point) > OnTheEdge) {
            // The polygons on the way may bend where the ground does not: a corner that can be passed by
            // goes.
            if (before.Polygon && !besideLink && SeesStraight(before, corner)) {
                path.Corners.back() = corner.Point;
            } else {
                path.Corners.push_back(corner.Point);
                before = last;
            }
            last = corner;
        }
        // A corner too close to the last was not added, so the index names the one that stands for
        // it.
        if (link) path.LinkStarts.push_back(static_cast<uint32_t>(path.Corners.size() - 1));
    }
}

NavigationMesh::NavigationMesh(const AgentType& type, std::vector<glm::vec3> triangles,
                               const std::vector<Link>& links)
    : _tiles(std::make_unique<Tiles>(type, std::move(triangles))) {
    Tiles& tiles = *_tiles;
    for (int row = 0; row < tiles.Scale.Rows; ++row)
        for (int column = 0; column < tiles.Scale.Columns; ++column)
            for (GroundTile& floor : BuildGroundTiles(tiles.Surface, type, tiles.Scale, column, row))
                tiles.Floors.push_back(std::move(floor));
    const unsigned count = static_cast<unsigned>(tiles.Floors.size());
    tiles.References.resize(count);
    tiles.Links.resize(count);

    // Detour names a polygon by 32 bits, of which at least 10 count the changes of its tile.
    constexpr int Bits = 22;
    // 10 floors take 4 bits, which gives room for 16 tiles of 262144 polygons each.
    const int tileBits = std::bit_width(count);
    const float length = GroundScale::CellsATile * tiles.Scale.Cell;
    const glm::vec3 origin = tiles.Scale.Origin;
    const dtNavMeshParams params{.orig = {origin.x, origin.y, origin.z},
                                 .tileWidth = length,
                                 .tileHeight = length,
                                 .maxTiles = 1 << tileBits,
                                 .maxPolys = 1 << (Bits - tileBits)};
    if (dtStatusFailed(tiles.Mesh.init(&params)))
        throw InvalidOperation("There is no memory for the navigation mesh");
    for (unsigned i = 0; i < count; ++i) tiles.Build(i);
    tiles.Join();
    if (links.empty()) return;

    for (const Link& link : links) {
        // Authored at the edges of the ground, which a body can't reach with its middle.
        const float reach = type.Radius * 2 + UnderTheFeet;
        const Tiles::Place start = tiles.Nearest(link.Start, reach), end = tiles.Nearest(link.End, reach);
        if (!start.Polygon || !end.Polygon) {
            Log::Warning("A navigation link does not lead from ground to ground");
            continue;
        }
        // Detour joins them by the heights of its flat polygons.
        Link joined{start.Point, end.Point};
        tiles.Query.getPolyHeight(start.Polygon, &joined.Start.x, &joined.Start.y);
        tiles.Query.getPolyHeight(end.Polygon, &joined.End.x, &joined.End.y);
        const dtMeshTile* tile;
        const dtPoly* polygon;
        tiles.Mesh.getTileAndPolyByRefUnsafe(start.Polygon, &tile, &polygon);
        // Filed under the floor on which it starts, and kept for later builds of that tile.
        tiles.Links[tile->header->userId].push_back(joined);
    }
    for (unsigned i = 0; i < count; ++i)
        if (!tiles.Links[i].empty()) tiles.Build(i);
    tiles.Join();
}

// Stands here because Tiles has to be a complete type where it is destroyed.
NavigationMesh::~NavigationMesh() = default;

std::optional<glm::vec3> NavigationMesh::Sample(glm::vec3 point, float radius) const {
    const Tiles::Place place = _tiles->Nearest(point, radius);
    if (!place.Polygon) return std::nullopt;
    return place.Point;
}

void NavigationMesh::FindPath(glm::vec3 from, glm::vec3 to, NavigationPath& path) const {
    path.Status = NavigationPath::Invalid;
    path.Corners.clear();
    path.LinkStarts.clear();
    Tiles::Place start = _tiles->Nearest(from, UnderTheFeet);
    if (!start.Polygon) return;
    Tiles::Place end = _tiles->Nearest(to, Everywhere, start.Island);
    // A goal off the reachable ground still gets a partial way to the closest place on the island,
    // provided that some ground, reachable or not, lies within 5 units of it. With nothing else
    // around, a goal 3 units beyond the edge is partial and one 6 beyond it invalid.
    if (!end.Polygon || (!end.IsHere() && !_tiles->Nearest(to, NearTheGoal).Polygon)) return;
    path.Status = end.IsHere() ? NavigationPath::Complete : NavigationPath::Partial;
    // Keeps the goal as it was asked for rather than its snapped height.
    if (end.IsHere()) end.Point = to;
    start.Point = from;
    if (Same(from, end.Point)) {
        path.Corners.push_back(end.Point);
        return;
    }
    path.Corners.push_back(from);
    if (_tiles->SeesStraight(start, end))
        path.Corners.push_back(end.Point);
    else
        _tiles->Walk(start, end, path);
}

void NavigationMesh::SetObstacles(std::span<const Obstacle> obstacles) {
    // The same boxes in the same order build nothing and leave the version alone.
    if (std::ranges::equal(obstacles, _obstacles)) return;
    std::vector<Obstacle> changed;
    for (const Obstacle& now : obstacles)
        if (std::ranges::find(_obstacles, now) == _obstacles.end()) changed.push_back(now);
    // A box that moved counts twice, at its old and at its new place, so the tiles around both are
    // rebuilt.
    for (const Obstacle& before : _obstacles)
        if (std::ranges::find(obstacles, before) == obstacles.end()) changed.push_back(before);
    _obstacles.assign(obstacles.begin(), obstacles.end());
    // Has to be set before the builds, which read it.
    _tiles->Obstacles = _obstacles;
    for (unsigned i = 0; i < _tiles->Floors.size(); ++i) {
        const dtTileCacheLayerHeader& tile = _tiles->Floors[i].Header;
        const bool touched = std::ranges::any_of(changed, [&](const Obstacle& box) {
            // A circle that holds the box however it is turned: a size of 2, 1, 2 has length 3, so
            // with a radius of 0.5 the reach is 2.
            const float reach = glm::length(box.Size) / 2 + _tiles->Type.Radius;
            return box.Center.x + reach >= tile.bmin[0] && box.Center.x - reach <= tile.bmax[0] &&
                   box.Center.z + reach >= tile.bmin[2] && box.Center.z - reach <= tile.bmax[2];
        });
        if (touched) _tiles->Build(i);
    }
    _tiles->Join();
    // Agents compare this number with the one they noted to see that the ground has changed.
    ++_version;
}

}
