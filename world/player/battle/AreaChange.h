#pragma once

#include "world/ecs/core/Entities.h"
#include "world/ecs/entities/FieldState.h"

namespace World {

// Whether a teleport leaves an area or a channel behind, with all its fights.
inline bool LeavesArea(const Entities& nodesDB, const TeleportInformation& teleport) {
    const auto* const node = nodesDB.TryGetSingletonNode<AreaNode>();
    if (!node || !node->AreaInformation->MasterAreaId) return false;
    const IAreaInformationComponent& area = *node->AreaInformation;
    return teleport.NextAreaId != area.AreaId || teleport.NextChannelNumber != area.ChannelNumber;
}

}
