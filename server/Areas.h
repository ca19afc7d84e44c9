#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Areas.h"
#include "network/records/Drops.h"

namespace Server {

// An area, and what stands there when a player comes. Everything in it has a number of its own below those of
// the characters.
struct Area {
    int64_t MasterAreaId = 0;
    Types::GmclPosition Arrival;
    std::vector<Types::GmclAreaWarpPoint> WarpPoints;
    std::vector<Types::GmclAppearNpc> Npcs;
    std::vector<Types::GmclAppearCreature> Creatures;
    std::vector<Types::GmclAppearCollectObject> CollectObjects;
};

// Null for an area that is not there.
const Area* FindArea(int64_t masterAreaId);

}
