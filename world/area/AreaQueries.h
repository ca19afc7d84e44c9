/*
 * Answers questions about the current area from the singleton area node, which AreaBuildEngine
 * fills on arrival. Without that node or its master area id the answer is no, so until an area is
 * known there is no town and no teleport counts as leaving.
 */
#pragma once

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/entities/FieldState.h"

namespace World {

inline bool IsInTown(const Entities& nodesDB) {
    const auto* const node = nodesDB.TryGetSingletonNode<AreaNode>();
    return node && node->AreaInformation->MasterAreaId &&
           Data::Master().CommonParametersTable->IsTownAreaId(*node->AreaInformation->MasterAreaId);
}

// Whether a teleport leaves an area or a channel behind, with all its fights.
inline bool LeavesArea(const Entities& nodesDB, const TeleportInformation& teleport) {
    const auto* const node = nodesDB.TryGetSingletonNode<AreaNode>();
    if (!node || !node->AreaInformation->MasterAreaId) return false;
    const IAreaInformationComponent& area = *node->AreaInformation;
    // A new channel alone is enough: from area 5, channel 1 to area 5, channel 2 counts as
    // leaving, even though the scenes may stay.
    return teleport.NextAreaId != area.AreaId || teleport.NextChannelNumber != area.ChannelNumber;
}

}
