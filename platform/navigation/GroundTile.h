#pragma once

#include <DetourTileCacheBuilder.h>
#include <span>
#include <vector>

#include "platform/navigation/Ground.h"
#include "platform/navigation/NavigationMesh.h"

namespace Platform {

// How finely the ground is looked at: it is cut into square tiles, these into cells.
struct GroundScale {
    GroundScale(const AgentType& type, const Ground& ground);

    static constexpr int CellsATile = 64;

    glm::vec3 Origin;
    float Cell, CellHeight;
    int Columns, Rows;
};

// One floor of a tile, as it is without obstacles.
struct GroundTile {
    dtTileCacheLayerHeader Header;
    std::vector<unsigned char> Heights, Areas, Connections;

    // Where the floor is at (x, z), give or take a cell.
    float HeightAt(float x, float z, const GroundScale& scale) const;
};

std::vector<GroundTile> BuildGroundTiles(const Ground& ground, const AgentType& type,
                                         const GroundScale& scale, int column, int row);

// The polygons that one may stand on, as Detour's mesh takes them; none when nothing is left of the floor.
struct TileData {
    unsigned char* Bytes = nullptr;
    int Size = 0;
};
TileData BuildTileData(const GroundTile& tile, unsigned number, const AgentType& type,
                       const GroundScale& scale, std::span<const NavigationMesh::Obstacle> obstacles,
                       std::span<const NavigationMesh::Link> links);

}
