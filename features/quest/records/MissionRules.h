#pragma once

#include <span>

#include "data/masterdata/Missions.h"

namespace World {

// The group that the list of missions opens on: the highest priority, then the lowest id. Where the first has
// no priority, only its like compete. Null for none.
inline const Data::MissionGroupTable::MissionGroup* OpenMissionGroupSetting(
    std::span<const Data::MissionGroupTable::MissionGroup* const> groups) {
    const Data::MissionGroupTable::MissionGroup* best = nullptr;
    for (const auto* group : groups) {
        if (!best ||
            (group->Priority == best->Priority ? group->ID < best->ID
                                               : best->Priority >= 1 && group->Priority > best->Priority))
            best = group;
    }
    return best;
}

}
