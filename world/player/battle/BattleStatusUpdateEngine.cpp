/*
 * Server notifications write a unit's status into nodes that are built on first use, while steps
 * change HP, MP and combat status. Combat follows the skirmish events: a member fights once it
 * joins, an owner as long as CheckOwner finds an enemy. A reported death is stored at once, but
 * the task that announces it waits and looks at the stored status again. Nodes of other units go
 * when these are no longer visible, the player's when a teleport leaves the area.
 */
#include "platform/core/Waits.h"
#include "world/area/AreaQueries.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/NodesDBUtility.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/mediators/battle/BattleStatusMediator.h"

namespace World {

namespace {

// Keeps every unit's HP, MP, anima, death and combat status, and tells the world who dies and who revives.
class BattleStatusUpdateEngine : public Engine,
                                 public Steps<BattleStatusUpdateInfo, SkirmishEventInfo, TeleportInformation>,
                                 public Follows<VisibleUnitNode> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = BattleStatusUpdateEngine;
        _server.NotifyCharacterBattleStatusUpdate +=
            Bind<&Self::OnReceiveCharacterBattleStatusUpdateNotify>(this);
        _server.NotifyCreatureBattleStatusUpdate +=
            Bind<&Self::OnReceiveCreatureBattleStatusUpdateNotify>(this);
        _server.NotifyDebugCharacterBattleStatusUpdate +=
            Bind<&Self::OnReceiveDebugCharacterBattleStatusUpdateNotify>(this);
        _server.NotifyDebugCreatureBattleStatusUpdate +=
            Bind<&Self::OnReceiveDebugCreatureBattleStatusUpdateNotify>(this);
        _server.NotifyAnimaStatusUpdate += Bind<&Self::OnReceiveAnimaStatusUpdateNotify>(this);
        _server.NotifyInvincibleStatusUpdate += Bind<&Self::OnReceiveInvincibleStatusUpdateNotify>(this);
        _server.NotifyDead += Bind<&Self::OnReceiveDeadNotify>(this);
        _server.NotifyRevive += Bind<&Self::OnReceiveReviveNotify>(this);
    }

    void AddNode(VisibleUnitNode&) override {}

    // Others come back with a status. The player goes and comes within one area, and keeps it.
    void RemoveNode(VisibleUnitNode& unit) override {
        if (unit.ID == PlayerId()) return;
        Forget<BattleStatusHpNode, BattleStatusMpNode, BattleStatusDeathNode, BattleStatusCombatNode,
               BattleStatusInvincibleNode, BattleStatusAnimaNode>(unit.ID);
    }

    // Changes what the notifications have built and builds nothing itself. The step brings no new
    // maximum for MP, so the old one is kept, and 0 HP does not mark the unit dead here.
    void Step(BattleStatusUpdateInfo& status, int) override {
        if (auto* node = nodesDB.TryQueryNode<BattleStatusHpNode>(status.UnitId))
            node->Hp->SetHp(status.Hp, status.MaxHp);
        if (auto* node = nodesDB.TryQueryNode<BattleStatusMpNode>(status.UnitId))
            node->Mp->SetMp(status.Mp, node->Mp->MaxMp);
    }

    // On leaving, the owner of the skirmish left behind is checked too, since its last enemy may
    // just have gone.
    void Step(SkirmishEventInfo& event, int condition) override {
        if (condition == SkirmishCondition::Leave) {
            UpdateCombatStatus(event.UnitId, event.CurrentSkirmishId, false);
            return CheckOwner(event.PreviousSkirmishId);
        }
        const auto* const joined = nodesDB.TryQueryNode<SkirmishNode>(event.CurrentSkirmishId);
        if (!joined) return;
        // The owner is left out here, for joining alone does not make it fight: CheckOwner decides
        // that from the groups of the members.
        if (joined->Skirmish->OwnerUnitId != event.UnitId) UpdateCombatStatus(event.UnitId, joined->ID, true);
        CheckOwner(event.CurrentSkirmishId);
    }

    void Step(TeleportInformation& teleport, int) override {
        // Within the same area and channel the status is kept. From area 5, channel 2 to area 5,
        // channel 3 it goes, and the player's own too, which RemoveNode spares.
        if (!LeavesArea(nodesDB, teleport)) return;
        NodesDBUtility::RemoveAllNodes<BattleStatusHpNode>(nodesDB);
        NodesDBUtility::RemoveAllNodes<BattleStatusMpNode>(nodesDB);
        NodesDBUtility::RemoveAllNodes<BattleStatusDeathNode>(nodesDB);
        NodesDBUtility::RemoveAllNodes<BattleStatusCombatNode>(nodesDB);
        NodesDBUtility::RemoveAllNodes<BattleStatusInvincibleNode>(nodesDB);
    }

  private:
    template <class... N>
    void Forget(int64_t unitId) {
        const auto forget = [](Node* node) {
            if (node) node->RemoveEntity();
        };
        (forget(nodesDB.TryQueryNode<N>(unitId)), ...);
    }

    template <class N>
    N& GetOrBuild(N& (BattleStatusFactory::*build)(int64_t), int64_t unitId) {
        N* const node = nodesDB.TryQueryNode<N>(unitId);
        return node ? *node : (_factory.*build)(unitId);
    }
    IHpComponent& HpOf(int64_t unitId) {
        return *GetOrBuild(&BattleStatusFactory::BuildBattleStatusHp, unitId).Hp;
    }
    IMpComponent& MpOf(int64_t unitId) {
        return *GetOrBuild(&BattleStatusFactory::BuildBattleStatusMp, unitId).Mp;
    }

    void OnReceiveCharacterBattleStatusUpdateNotify(const CharacterBattleStatusUpdateInfo& status) {
        // HP and MP come first, because UpdateDeath may announce a death at once, and who hears of
        // it would otherwise find the old values.
        HpOf(status.UnitId).SetHp(status.Hp, status.MaxHp);
        MpOf(status.UnitId).SetMp(status.Mp, status.MaxMp);
        // Below 1 HP is dead: 0 marks the death, 1 clears it, but no revive is told from here.
        UpdateDeath(status.UnitId, status.Hp < 1);
    }

    void OnReceiveCreatureBattleStatusUpdateNotify(const CreatureBattleStatusUpdateInfo& status) {
        HpOf(status.UnitId).SetHp(status.Hp, status.MaxHp);
        UpdateDeath(status.UnitId, status.Hp < 1);
    }

    void OnReceiveDebugCharacterBattleStatusUpdateNotify(const CharacterBattleStatusUpdateInfo& status) {
        HpOf(status.UnitId).DebugSetHp(status.Hp, status.MaxHp);
        MpOf(status.UnitId).DebugSetMp(status.Mp, status.MaxMp);
        UpdateDeath(status.UnitId, status.Hp < 1);
    }

    void OnReceiveDebugCreatureBattleStatusUpdateNotify(const CreatureBattleStatusUpdateInfo& status) {
        HpOf(status.UnitId).DebugSetHp(status.Hp, status.MaxHp);
        UpdateDeath(status.UnitId, status.Hp < 1);
    }

    void OnReceiveAnimaStatusUpdateNotify(int64_t unitId, const std::vector<Data::Anima>& animas) {
        GetOrBuild(&BattleStatusFactory::BuildBattleStatusAnima, unitId).Anima->UpdateAnimas(animas);
    }

    void OnReceiveInvincibleStatusUpdateNotify(int64_t unitId, bool isInvincible) {
        GetOrBuild(&BattleStatusFactory::BuildBattleStatusInvincible, unitId)
            .Invincible->SetInvincible(isInvincible);
    }

    void OnReceiveDeadNotify(int64_t unitId) {
        UpdateDeath(unitId, true);
        StartTask(TellDeadLater(unitId));
    }

    void OnReceiveReviveNotify(int64_t unitId, const glm::vec3& position) {
        // Clearing the death comes first and needs no visible unit. A TellDeadLater that is still
        // waiting then finds the unit alive and keeps silent.
        UpdateDeath(unitId, false);
        if (const auto* unit = nodesDB.TryQueryNode<VisibleUnitNode>(unitId))
            _unitReviveSequencer.Next(this, UnitReviveInfo{position, unitId}, unit->Visible->UnitKind);
    }

    // Of a unit that is dead when it is first heard of, no death is ever announced.
    void UpdateDeath(int64_t unitId, bool isDead) {
        // Must be read before GetOrBuild, which would make every unit look known. A first status
        // with 0 HP announces the death here; for a known unit it changes the stored value and
        // leaves the telling to the dead notification.
        const bool isNew = !nodesDB.TryQueryNode<BattleStatusDeathNode>(unitId);
        GetOrBuild(&BattleStatusFactory::BuildBattleStatusDeath, unitId).Death->SetDead(isDead);
        if (isNew && isDead) TellDead(unitId);
    }

    // The skill that killed it is on its way to the views first.
    Routine<> TellDeadLater(int64_t unitId) {
        co_await Frames(2);
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(unitId);
        // The unit may have been revived or forgotten during the wait. A missing status still
        // counts as dead, and TellDead then drops it if the unit is no longer visible.
        if (!status || status->Death->IsDead) TellDead(unitId);
    }

    void TellDead(int64_t unitId) {
        if (const auto* unit = nodesDB.TryQueryNode<VisibleUnitNode>(unitId))
            _unitDeadSequencer.Next(this, UnitDeadInfo{unitId}, unit->Visible->UnitKind);
    }

    void UpdateCombatStatus(int64_t unitId, int64_t skirmishId, bool isInCombat) {
        // Who leaves the fight may have left the area before.
        if (!isInCombat && !nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId)) return;
        ICombatStatusComponent& combat =
            *GetOrBuild(&BattleStatusFactory::BuildBattleStatusCombat, unitId).Combat;
        combat.SkirmishId = skirmishId;
        combat.SetInCombat(isInCombat);
    }

    std::optional<int64_t> GroupOf(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<TouchableUnitNode>(unitId);
        return unit ? unit->Group->GroupId : std::nullopt;
    }

    // The owner of a skirmish fights as long as an enemy is in it.
    void CheckOwner(int64_t skirmishId) {
        const auto* const node = nodesDB.TryQueryNode<SkirmishNode>(skirmishId);
        if (!node || !node->Skirmish->HasOwner()) return;
        const int64_t owner = *node->Skirmish->OwnerUnitId;
        const std::optional<int64_t> ownGroup = GroupOf(owner);
        // With no group of its own to compare, each member that has a group would pass for an
        // enemy, so the combat status stays as it was.
        if (!ownGroup) return;
        // With the owner in group 1, members in 1 and 2 give true, members in 1 and without a
        // group give false. The owner itself does not count, its group being equal.
        const bool hasEnemy = std::ranges::any_of(node->Skirmish->MemberIds, [&](int64_t member) {
            const std::optional<int64_t> group = GroupOf(member);
            return group && group != ownGroup;
        });
        // Also ends the owner's combat while the skirmish goes on, once the last enemy has left.
        UpdateCombatStatus(owner, skirmishId, hasEnemy);
    }

    BattleStatusMediator& _server = Get<BattleStatusMediator>();
    BattleStatusFactory& _factory = Get<BattleStatusFactory>();
    UnitDeadSequencer& _unitDeadSequencer = Get<UnitDeadSequencer>();
    UnitReviveSequencer& _unitReviveSequencer = Get<UnitReviveSequencer>();
};

ENGINE(BattleStatusUpdateEngine);

}

}
