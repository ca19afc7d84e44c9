/*
 * Turns the steps of many sequences, such as skills, emotes, harvests, teleports, death and
 * revival, into one current state on the player's state node. The start of an action sets its
 * state directly, while its end goes through Rest, which leaves teleports and invincibility alone.
 * What the player falls back to is not remembered but worked out anew by RestingState from his
 * battle status. Steps that carry a unit id are checked against the player first, since they may
 * concern other units.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/player/commands/UseSkillTask.h"

namespace World {

namespace {

using enum PlayerState;

// Keeps the player's coarse state, by which the executor admits commands.
class PlayerStateEngine
    : public Engine,
      public Follows<BattleStatusInvincibleNode>,
      public Steps<ChargeSkillInfo, StartExecuteWeaponSkillInfo, StartExecuteFoodSkillInfo,
                   CancelChargeSkillInfo, SkillActionFinishedInfo, PlayerUseFoodCommand,
                   PlayerUseWeaponSkillCommand, PlayerUseEmotionCommand, PlayerMoveToDestinationCommand,
                   PlayerSelectTargetCommand, BeginHarvestInfo, EndHarvestInfo, TeleportInformation,
                   UnitDeadInfo, UnitReviveInfo, QuestProgressInfo> {
  public:
    using Engine::Engine;

    void AddNode(BattleStatusInvincibleNode& node) override {
        if (node.ID != PlayerId()) return;
        // Uses Set and not Rest, because Rest would leave SystemInvincible in place when the
        // invincibility ends. The bool is ignored, as RestingState reads the flag itself and also
        // tells death from idleness.
        node.Keep(node.Invincible->OnInvincibleStatusChanged.Add([this](bool) { Set(RestingState()); }));
    }

    void Step(ChargeSkillInfo& skill, int) override { SetIfOwn(skill.UnitId, UsingSkill); }
    void Step(StartExecuteWeaponSkillInfo& skill, int) override { SetIfOwn(skill.UnitId, UsingSkill); }
    void Step(StartExecuteFoodSkillInfo& skill, int) override { SetIfOwn(skill.UnitId, UsingSkill); }
    void Step(CancelChargeSkillInfo& skill, int) override { RestIfOwn(skill.UnitId); }
    void Step(SkillActionFinishedInfo& skill, int) override {
        // If another skill is already reserved, the state stays as it is, so the player does not
        // drop to rest between the two.
        if (!IsSkillWaiting()) RestIfOwn(skill.UnitId);
    }
    // Whatever the condition, a step of this command leads to rest; UsingSkill comes from the
    // steps of charging and executing above.
    void Step(PlayerUseWeaponSkillCommand&, int) override { Rest(); }
    void Step(PlayerUseFoodCommand&, int condition) override {
        using enum PlayerUseFoodCondition::Value;
        // Unlike a weapon skill, a food counts as in use from its reservation on. The other
        // conditions, success included, lead back to rest, and StartExecuteFoodSkillInfo sets
        // UsingSkill again.
        if (condition == RequestUseFood || condition == ReserveUseFood) {
            Set(UsingSkill);
        } else {
            Rest();
        }
    }
    void Step(PlayerUseEmotionCommand&, int condition) override {
        using enum PlayerUseEmotionCondition::Value;
        // A refused emote and a granted cancel both end the emote. The remaining conditions fall
        // through to the test below.
        if (condition == RequestUseEmotionFailed || condition == RequestCancelEmotionSuccess) return Rest();
        // A late answer wakes no dead.
        if (condition == RequestUseEmotion || (!Is(Dead) && !Is(Teleporting))) Set(Emoting);
    }
    // An emote whose end the server has not granted is over all the same once the player goes on.
    void Step(PlayerMoveToDestinationCommand&, int) override { EndEmoting(); }
    void Step(PlayerSelectTargetCommand&, int) override { EndEmoting(); }

    void Step(BeginHarvestInfo& harvest, int) override { SetIfOwn(harvest.CharacterUnitId, Harvesting); }
    void Step(EndHarvestInfo& harvest, int) override { RestIfOwn(harvest.CharacterUnitId); }
    // Set without a guard, so death replaces whatever state was there, even Teleporting.
    void Step(UnitDeadInfo& unit, int) override { SetIfOwn(unit.UnitId, Dead); }
    void Step(UnitReviveInfo& unit, int) override { RestIfOwn(unit.UnitId); }

    void Step(TeleportInformation&, int step) override {
        // Both ends of a teleport use Set, because Rest would refuse to leave Teleporting. The
        // steps in between change nothing.
        if (step == TeleportStep::PrepareForTeleport) Set(Teleporting);
        if (step == TeleportStep::TeleportCompleted) Set(RestingState());
    }

    void Step(QuestProgressInfo&, int step) override {
        using enum QuestProgressStep::Value;
        // The end of a quest brings no state of its own: it only makes the state catch up if the
        // battle status already says that the player is invincible.
        if ((step == Success || step == Failure || step == PlaySuccessSkit) &&
            RestingState() == SystemInvincible)
            Set(SystemInvincible);
    }

  private:
    // Without a state node this is false for any state, so a test such as !Is(Dead) passes; Set
    // then does nothing.
    bool Is(PlayerState state) const {
        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        return player && player->State->CurrentState == state;
    }

    void Set(PlayerState state) const {
        if (const auto* player = nodesDB.TryGetSingletonNode<PlayerStateNode>())
            player->State->SetCurrentState(state);
    }

    void SetIfOwn(int64_t unitId, PlayerState state) const {
        if (unitId == PlayerId()) Set(state);
    }

    // The end of some action ends neither a teleport nor the invincibility.
    void Rest() const {
        if (!Is(SystemInvincible) && !Is(Teleporting)) Set(RestingState());
    }

    void EndEmoting() const {
        if (Is(Emoting)) Rest();
    }

    void RestIfOwn(int64_t unitId) const {
        if (unitId == PlayerId()) Rest();
    }

    // Invincibility is asked first and wins over death: a player with both flags set rests in
    // SystemInvincible. If neither node is there, the answer is Idle.
    PlayerState RestingState() const {
        const auto* const invincible = nodesDB.TryQueryNode<BattleStatusInvincibleNode>(PlayerId());
        if (invincible && invincible->Invincible->IsInvincible) return SystemInvincible;
        const auto* const death = nodesDB.TryQueryNode<BattleStatusDeathNode>(PlayerId());
        return death && death->Death->IsDead ? Dead : Idle;
    }

    bool IsSkillWaiting() const {
        const auto* const commands = nodesDB.TryGetSingletonNode<PlayerCommandNode>();
        // The cast gives null both for an empty reservation and for a task of another kind, so
        // neither counts as a waiting skill.
        const auto* const next =
            commands ? dynamic_cast<UseSkillTask*>(commands->Command->ReserveTask.get()) : nullptr;
        return next && !next->IsFinished();
    }
};
ENGINE(PlayerStateEngine);

}

}
