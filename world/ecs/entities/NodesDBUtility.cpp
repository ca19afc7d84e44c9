/*
 * Picks the enemy unit nearest to a position, judging by group ids. While the player fights in a
 * skirmish with an owner, that skirmish is searched first and a hit there ends the search.
 * Otherwise all touchable units are weighed, except those in an owned skirmish that is full. Both
 * passes feed the same EnemySearch, which carries the best find so far.
 */
#include "world/ecs/entities/NodesDBUtility.h"

#include <glm/geometric.hpp>
#include <limits>

#include "app/session/AccountAgent.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"

namespace World::NodesDBUtility {

namespace {

// The skirmish that the unit fights in, if it has an owner.
const ISkirmishComponent* OwnedSkirmishOf(const Entities& nodesDB, int64_t unitId) {
    const auto* combat = nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId);
    if (!combat || !combat->Combat->IsInCombat) return nullptr;
    const auto* node = nodesDB.TryQueryNode<SkirmishNode>(combat->Combat->SkirmishId);
    return node && node->Skirmish->HasOwner() ? node->Skirmish.Get() : nullptr;
}

// The position and the black list are held by reference, so they must outlive the search.
struct EnemySearch {
    // Accepts null, which is no enemy, and neither is a unit without a group. If the searcher has
    // no group, each unit with one is an enemy unless it is on the black list.
    bool IsEnemy(const TouchableUnitNode* unit) const {
        return unit && unit->Group->GroupId && unit->Group->GroupId != groupId &&
               !blackList.contains(unit->ID);
    }

    void Consider(const TouchableUnitNode* unit) {
        if (!IsEnemy(unit) || !unit->Touchable->IsTouchable() || unit->ID == playerId) return;
        const auto* death = nodesDB.TryQueryNode<BattleStatusDeathNode>(unit->ID);
        // A unit without a death node counts as alive.
        if (death && death->Death->IsDead) return;
        const glm::vec3 way = unit->Transform->Position() - position;
        // Squared lengths order the units just as well without a root: an offset of (3, 0, 4)
        // gives 25. On a tie the unit found first stays.
        if (glm::dot(way, way) < least) {
            least = glm::dot(way, way);
            nearest = unit->ID;
        }
    }

    const Entities& nodesDB;
    const glm::vec3& position;
    const std::optional<int64_t> groupId;
    const std::set<int64_t>& blackList;
    const int64_t playerId = App::AccountAgent::CurrentCharacterId();
    float least = std::numeric_limits<float>::max();
    std::optional<int64_t> nearest{};
};

}

std::optional<int64_t> TryGetNearestEnemyUnitId(const Entities& nodesDB, const glm::vec3& position,
                                                std::optional<int64_t> groupId,
                                                const std::set<int64_t>& blackList) {
    EnemySearch search{nodesDB, position, groupId, blackList};
    if (const ISkirmishComponent* own = OwnedSkirmishOf(nodesDB, search.playerId)) {
        // The owner is the last resort, however far or dead.
        if (search.IsEnemy(nodesDB.TryQueryNode<TouchableUnitNode>(*own->OwnerUnitId))) {
            // Leaves least at its maximum, so the first member that passes Consider takes the
            // owner's place.
            search.nearest = own->OwnerUnitId;
        }
        for (const int64_t id : own->MemberIds) search.Consider(nodesDB.TryQueryNode<TouchableUnitNode>(id));
        if (search.nearest) return search.nearest;
    }
    for (const TouchableUnitNode& unit : nodesDB.QueryNodes<TouchableUnitNode>()) {
        const ISkirmishComponent* skirmish = OwnedSkirmishOf(nodesDB, unit.ID);
        // With 3 of 4 places taken the unit is considered, with 4 of 4 it is not, as there is no
        // room to join.
        if (!skirmish || skirmish->CurrentCapacity < skirmish->MaxCapacity) search.Consider(&unit);
    }
    return search.nearest;
}

}
