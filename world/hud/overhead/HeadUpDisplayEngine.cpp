/*
 * Works out, for the engines that derive from it, how one unit stands to the player, and sorts
 * party and skirmish events by what they mean for the player. StandingOf reads the nodes anew on
 * each call. Two things are kept between calls: the player's party id, set by TrackParty, and the
 * id of a unit leaving a skirmish, held while DispatchSkirmish runs its handler. CombatOf hides
 * the combat state of that unit, so the leaver already counts as out of combat.
 */
#include "world/hud/overhead/HeadUpDisplayEngine.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/player/PlayerQueries.h"

namespace World {

HeadUpDisplayDockerNode* HeadUpDisplayEngine::DockerOf(int64_t unitId) const {
    return nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
}

UnitStanding HeadUpDisplayEngine::StandingOf(int64_t unitId) const {
    const auto* const docker = DockerOf(unitId);
    if (!docker) return {.IsVisible = false};
    const auto* const unit = CombatOf(unitId);
    const auto* const player = CombatOf(PlayerId());
    const auto* const party = _playerPartyId ? nodesDB.TryQueryNode<PartyNode>(*_playerPartyId) : nullptr;
    const ISkirmishComponent* const skirmish = PlayerSkirmish();
    return {
        .Kind = docker->Visible->UnitKind,
        .IsVisible = docker->Visible->IsVisible,
        .IsTargeted = PlayerQueries(nodesDB).TargetingUnitId() == unitId,
        .IsPartyMember = party && party->Party->MemberIds.contains(unitId),
        .IsInCombat = unit && unit->Combat->IsInCombat,
        .IsPlayerInCombat = player && player->Combat->IsInCombat,
        .HasPlayerSkirmishId = unit && player && unit->Combat->SkirmishId == player->Combat->SkirmishId,
        .PlayerSkirmish = !skirmish                    ? MemberLimit::NoSkirmish
                          : skirmish->HasMemberLimit() ? MemberLimit::Limited
                                                       : MemberLimit::Open,
    };
}

const BattleStatusCombatNode* HeadUpDisplayEngine::CombatOf(int64_t unitId) const {
    // An empty optional equals no id, so outside of a leave this is a plain look-up.
    return unitId == _leavingUnitId ? nullptr : nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId);
}

const ISkirmishComponent* HeadUpDisplayEngine::PlayerSkirmish() const {
    // Goes through CombatOf, so while the player is leaving there is no skirmish here, and
    // StandingOf reports NoSkirmish.
    const auto* const player = CombatOf(PlayerId());
    const auto* const node =
        player ? nodesDB.TryQueryNode<SkirmishNode>(player->Combat->SkirmishId) : nullptr;
    return node ? node->Skirmish.Get() : nullptr;
}

bool HeadUpDisplayEngine::IsTown(int32_t masterAreaId) {
    return Data::Master().CommonParametersTable->IsTownAreaId(masterAreaId);
}

bool HeadUpDisplayEngine::TrackParty(const PartyEventInfo& event, int condition) {
    const auto* const party = nodesDB.TryQueryNode<PartyNode>(event.PartyId);
    if (!party) return false;
    const bool isMember = party->Party->MemberIds.contains(PlayerId());
    const bool isUpdate = condition == PartyCondition::Update;
    // Other conditions count only while the player is still listed as a member, and they clear the
    // stored id.
    if (!isUpdate && !isMember) return false;
    _playerPartyId = isUpdate && isMember ? std::optional(event.PartyId) : std::nullopt;
    return true;
}

void HeadUpDisplayEngine::DispatchSkirmish(const SkirmishEventInfo& event, int condition) {
    const bool isPlayer = event.UnitId == PlayerId();
    if (condition == SkirmishCondition::Join || condition == SkirmishCondition::Change) {
        if (isPlayer) {
            OnPlayerJoinSkirmish();
        } else {
            OnUnitJoinSkirmish(event.UnitId);
        }
    } else if (condition == SkirmishCondition::Leave) {
        // Must be set before the handler runs and reset after it, because handlers ask StandingOf,
        // which would otherwise read the old combat state.
        _leavingUnitId = event.UnitId;
        if (isPlayer) {
            OnPlayerLeaveSkirmish();
        } else {
            OnUnitLeaveSkirmish(event.UnitId);
        }
        _leavingUnitId.reset();
    }
}

}
