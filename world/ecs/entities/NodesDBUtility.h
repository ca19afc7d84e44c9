#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <set>

#include "world/ecs/core/Entities.h"

namespace World::NodesDBUtility {

// Calls once for each node that there is now, always with the first: the callback removes its entity.
template <class N, class Remove>
void RemoveAllNodes(const Entities& nodesDB, Remove onRemoveNode) {
    const NodeRange<N> nodes = nodesDB.QueryNodes<N>();
    for (size_t left = nodes.size(); left > 0 && !nodes.empty(); --left) onRemoveNode(nodes[0]);
}

template <class N>
void RemoveAllNodes(const Entities& nodesDB) {
    RemoveAllNodes<N>(nodesDB, [](N& node) { node.RemoveEntity(); });
}

// Whom the player would attack from there: an enemy in the player's own skirmish, else the nearest one that
// is not in a full skirmish.
std::optional<int64_t> TryGetNearestEnemyUnitId(const Entities& nodesDB, const glm::vec3& position,
                                                std::optional<int64_t> groupId,
                                                const std::set<int64_t>& blackList = {});

}
