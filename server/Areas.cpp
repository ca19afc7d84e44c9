/*
 * Holds the fixed table of areas and finds one by its number. The helpers fill in what entries of
 * a kind share, so the table states just what differs. A warp point names its destination by
 * number, which needs an entry here for FindArea to find it.
 */
#include "server/Areas.h"

#include <algorithm>

namespace Server {

using namespace Types;

namespace {

GmclAppearCreature Creature(int64_t id, int64_t masterCreatureId, const char* name, GmclPosition position) {
    return {.Unit = {.Id = id, .Name = name, .Level = 1, .Position = position},
            .MasterCreatureId = masterCreatureId};
}

GmclAreaWarpPoint WarpPoint(int64_t id, GmclPosition position, int64_t destination) {
    return {.Id = id,
            .Position = position,
            .Width = 1,
            .Heigh = 4,
            .DestinationMasterAreaId = destination,
            .Variable = {.Enable = true}};
}

// The square has sides of 1 around the position, on X and Z: for 222, at X 7 and Z -3, it starts
// at 6.5 and -3.5.
GmclAppearCollectObject ToGather(int64_t id, int64_t masterCollectObjectId, GmclPosition position) {
    return {.Id = id,
            .Position = position,
            .Rect = {position.X - 0.5f, position.Z - 0.5f, 1, 1},
            .MasterCollectObjectId = masterCollectObjectId};
}

// Characters of kept accounts are numbered from 1001, for account 1, so numbers here have to stay
// below that.
const Area s_areas[] = {
    // The harbour town.
    {
        .MasterAreaId = 1,
        .WarpPoints = {WarpPoint(101, {12, 0, 0}, 2)},
        .Npcs = {{111, {-3, 0, 2}, 1}, {112, {4, 0, 3, Angle::Left}, 2}},
    },
    // The meadow before its gate.
    {
        .MasterAreaId = 2,
        .Arrival = {-10, 0, 0},
        .WarpPoints = {WarpPoint(201, {-12, 0, 0}, 1)},
        .Creatures = {Creature(211, 1, "スライム", {2, 0, 1, Angle::Left}),
                      Creature(212, 1, "スライム", {5, 0, -1, Angle::Left}),
                      Creature(213, 2, "オオカミ", {9, 0, 2, Angle::Left})},
        .CollectObjects = {ToGather(221, 1, {0, 0, 3}), ToGather(222, 2, {7, 0, -3})},
    },
};

}

const Area* FindArea(int64_t masterAreaId) {
    const auto found = std::ranges::find(s_areas, masterAreaId, &Area::MasterAreaId);
    return found == std::end(s_areas) ? nullptr : found;
}

}
