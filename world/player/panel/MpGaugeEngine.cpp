/*
 * Announces the player's MP to the gauge as it arrives, then asks the gauge separately to show it.
 * That second request carries OnMpGaugeUpdated as its callback, which sends the shown MP through
 * the sequencer to the weapon cards. Outside combat both follow each other directly; in combat the
 * second waits for a hit, charge, enchant or draw that concerns the player.
 */
#include <algorithm>

#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerMpGaugeSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/mediators/hud/MpGaugeMediator.h"

namespace World {

namespace {

// Tells the panel the player's MP. In a fight the server's word comes before the blow is seen to land, so
// the balls wait for the moment that shows why they change; the cards then follow the balls.
class MpGaugeEngine : public Engine,
                      public Follows<BattleStatusMpNode, BattleStatusCombatNode>,
                      public Steps<SkillHitEffectInvokeInfo, ChargeSkillInfo, CancelChargeSkillInfo,
                                   EnchantEffectInfo, EnchantAddInfo, PlayerDrawWeaponInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _gauge.RequestCurrentMpStatus = Bind<&MpGaugeEngine::OnReceiveCurrentMpStatusRequest>(this);
    }

    void AddNode(BattleStatusMpNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerUnitMpStatusNode = node;
        // Makes the next MP update the initial one. Nothing is sent from here; a gauge that needs
        // the value earlier can request it.
        _needInitialize = true;
        node.Keep(node.Mp->OnMpUpdate.Add(Bind<&MpGaugeEngine::OnMpUpdated>(this)));
        node.Keep(node.Mp->OnDebugMpUpdate.Add(Bind<&MpGaugeEngine::OnDebugMpUpdated>(this)));
    }
    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerCombatNode = node;
        node.Keep(node.Combat->OnCombatStatusChanged.Add(Bind<&MpGaugeEngine::OnCombatStatusChanged>(this)));
    }

    void Step(SkillHitEffectInvokeInfo& hit, int) override {
        // The balls come from the other side of the blow: from the target when the player strikes,
        // from the caster when the player is struck.
        if (hit.CasterUnitId == PlayerId()) {
            ApplyStatusToView(hit.TargetUnitId);
        } else if (hit.TargetUnitId == PlayerId()) {
            ApplyStatusToView(hit.CasterUnitId);
        }
    }
    void Step(ChargeSkillInfo& charge, int) override {
        // Only charges of a dealt card's fatal skill count, the main weapon's included. Other
        // charges leave the waiting MP for a later step.
        if (charge.UnitId == PlayerId() && charge.MasterWeaponId && IsCardInHand(charge.SkillId))
            ApplyStatusToView(PlayerId());
    }
    void Step(CancelChargeSkillInfo& cancel, int) override {
        if (cancel.UnitId == PlayerId()) ApplyStatusToView(PlayerId());
    }
    void Step(EnchantEffectInfo& effect, int) override {
        // Regeneration has no other unit as its source, so the player's own position is used.
        if (effect.UnitId == PlayerId() && effect.EffectType == Types::EnchantEffect::MpRegen)
            ApplyStatusToView(PlayerId());
    }
    void Step(EnchantAddInfo& added, int) override {
        if (added.TargetUnitId == PlayerId()) ApplyStatusToView(added.CasterUnitId);
    }
    void Step(PlayerDrawWeaponInfo&, int) override { ApplyStatusToView(PlayerId()); }

  private:
    bool IsCardInHand(int64_t skillId) const {
        const auto* const deck = nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
        const auto hasSkill = [&](const auto& card) { return card && card->FatalSkill.SkillId == skillId; };
        return deck && (hasSkill(deck->ActiveDeck->MainWeapon) ||
                        std::ranges::any_of(deck->ActiveDeck->Hand, hasSkill));
    }

    void OnMpUpdated(int32_t mp, int32_t maxMp) {
        // While the combat node is missing this is false, as in a fight, and the new value waits
        // for one of the steps. It is true only when the node is known and says that there is no
        // combat.
        Tell(mp, maxMp, _playerCombatNode && !_playerCombatNode->Combat->IsInCombat);
    }
    void OnDebugMpUpdated(int32_t mp, int32_t maxMp) { Tell(mp, maxMp, true); }
    // Both the start and the end of a fight show what is still waiting, so no MP stays hidden
    // after the last blow.
    void OnCombatStatusChanged(bool) { ApplyStatusToView(PlayerId()); }

    void Tell(int32_t mp, int32_t maxMp, bool showsAtOnce) {
        // The first value sets up the gauge and goes straight to the cards, with no balls and no
        // wait, even in combat.
        if (std::exchange(_needInitialize, false)) {
            _gauge.NotifyMpGaugeInitialize.Raise(mp, maxMp);
            return OnMpGaugeUpdated(mp);
        }
        // The gauge must know the new values before it is asked to show them.
        _gauge.NotifyPlayerMpUpdated.Raise(mp, maxMp);
        if (showsAtOnce) ApplyStatusToView(PlayerId());
    }

    // Gained balls drop out of this unit.
    void ApplyStatusToView(int64_t sourceUnitId) {
        const auto* source = nodesDB.TryQueryNode<UnitViewNode>(sourceUnitId);
        // A source without a view, such as a unit already removed, is replaced by the player. If
        // that view is missing too, the origin is used, so the request still goes out and the
        // cards still follow.
        if (!source) source = nodesDB.TryQueryNode<UnitViewNode>(PlayerId());
        _gauge.RequestMpGaugeApplyStatusToView.Raise(Bind<&MpGaugeEngine::OnMpGaugeUpdated>(this),
                                                     source ? source->Transform->Position() : glm::vec3(0));
    }

    void OnMpGaugeUpdated(int32_t currentMp) { _sequencer.Next(this, PlayerMpGaugeUpdateInfo{currentMp}); }

    void OnReceiveCurrentMpStatusRequest(PlayerCurrentMpStatusResponse response) {
        // Without the node no answer is given at all.
        if (_playerUnitMpStatusNode)
            response(_playerUnitMpStatusNode->Mp->Mp, _playerUnitMpStatusNode->Mp->MaxMp);
    }

    MpGaugeMediator& _gauge = Get<MpGaugeMediator>();
    PlayerMpGaugeSequencer& _sequencer = Get<PlayerMpGaugeSequencer>();
    Ref<BattleStatusMpNode> _playerUnitMpStatusNode;
    Ref<BattleStatusCombatNode> _playerCombatNode;
    bool _needInitialize = false;
};

ENGINE(MpGaugeEngine);

}

}
