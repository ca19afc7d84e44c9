/*
 * Runs the player's combat on its own, one command at a time. The mode lives in the AI component,
 * and this engine sets it through ChangeTo: panel requests and target choices raise it, while
 * player input, teleports, quest progress and forbidding states bring it back to Manual. Update
 * reads the mode and either attacks the target or looks for an enemy, leaving the walking and
 * striking to whoever carries out the reserved commands. Enemies whose skirmish could not be
 * joined are kept in a list that the search is given.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/hud/AutoCombatPanelMediator.h"
#include "world/player/PlayerQueries.h"
#include "world/player/panel/PanelRefusal.h"

namespace World {

namespace {

using enum PlayerAIType;
using enum PlayerSelectTargetCondition::Value;

// The rest after a search that has found nobody, in seconds.
constexpr double AutoAISleepDuration = 1;

// These end an automatic fight for good, whereas the states in Delays only make it wait.
bool Forbids(PlayerState state) {
    using enum PlayerState;
    return state == Teleporting || state == Emoting || state == Harvesting || state == SystemInvincible;
}

bool Delays(PlayerState state) { return state == PlayerState::Dead || state == PlayerState::UsingSkill; }

// Fights for the player, by reserving commands as taps do. Semi-automatic combat goes on striking the chosen
// enemy; automatic combat also looks for the next.
class PlayerAIEngine
    : public Engine,
      public Follows<PlayerStateNode, PlayerAINode>,
      public Steps<PlayerMoveToDestinationCommand, PlayerSelectTargetCommand, QuestProgressInfo,
                   TeleportInformation, PlayerJoinSkirmishCommand, PlayerWithdrawWeaponCommand> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _panel.RequestPlayerStartAutoCombat =
            Bind<&PlayerAIEngine::OnReceivePlayerStartAutoCombatRequest>(this);
        _panel.RequestPlayerStopAutoCombat =
            Bind<&PlayerAIEngine::OnReceivePlayerStopAutoCombatRequest>(this);
    }

    void OnFrameworkInitialized() override { _factory.Build(); }

    void AddNode(PlayerAINode& node) override { _ai = node.AI; }
    void AddNode(PlayerStateNode& node) override {
        _state = node.State;
        node.Keep(node.State->OnPlayerStateChanged.Add([this](PlayerState state) {
            if (state == PlayerState::SystemInvincible) ChangeTo(Manual);
        }));
    }

    void Update() override {
        if (Mode() == SemiAutoCombat) UpdateSemiAutoCombat();
        // The rest holds back the whole of automatic combat, its checks included. The timer starts
        // at 0, so the first search need not wait.
        if (Mode() == AutoCombat && Clock::GameTime() >= _autoAISleepTimer) UpdateAutoCombat();
    }

    void Step(PlayerMoveToDestinationCommand& move, int) override {
        if (move.IsPlayerInput) ChangeTo(Manual);
    }
    void Step(PlayerSelectTargetCommand&, int) override {
        // Automatic combat keeps its mode when a target is chosen, as its own searches choose by
        // the same command. A choice that is no enemy falls back to Manual in the next Update.
        if (Mode() == Manual) ChangeTo(SemiAutoCombat);
    }
    void Step(QuestProgressInfo&, int) override { GiveUpTarget(); }
    void Step(TeleportInformation& teleport, int) override {
        ChangeTo(Manual);
        _isInTown = Data::Master().CommonParametersTable->IsTownAreaId(teleport.NextMasterAreaId);
    }
    void Step(PlayerJoinSkirmishCommand& join, int outcome) override {
        // Only a failed join adds to the list; any other outcome empties it, so that the units can
        // be chosen again.
        if (outcome != PlayerSkirmishCondition::RequestJoinSkirmishFailed) return _blackListUnitId.clear();
        _blackListUnitId.insert(join.TargetUnitId);
    }
    void Step(PlayerWithdrawWeaponCommand&, int) override { _blackListUnitId.clear(); }

  private:
    PlayerAIType Mode() const { return _ai ? _ai->AIType : Manual; }

    void ChangeTo(PlayerAIType mode) {
        // Must be read before the mode is set. Going from AutoCombat to SemiAutoCombat counts as
        // an end too, and a change from Manual to Manual raises nothing.
        const bool endsAutoCombat = Mode() == AutoCombat && mode != AutoCombat;
        if (_ai) _ai->SetAIType(mode);
        if (endsAutoCombat) _panel.NotifyPlayerStopAutoCombat.Raise();
    }

    void UpdateSemiAutoCombat() {
        if (Forbids(_state->CurrentState) || !HasEnemyTarget()) return ChangeTo(Manual);
        if (IsFree()) Attack();
    }

    void UpdateAutoCombat() {
        if (Forbids(_state->CurrentState)) return ChangeTo(Manual);
        if (!IsFree()) return;
        // A chosen target that is no enemy ends automatic combat; only without any target is a new
        // one sought.
        if (_field.TargetingUnitId()) return HasEnemyTarget() ? Attack() : ChangeTo(Manual);
        // A search that fails at game time 12 is followed by the next no earlier than 13.
        if (!SelectNearestEnemy()) _autoAISleepTimer = Clock::GameTime() + AutoAISleepDuration;
    }

    bool IsFree() const {
        // The state tells of a teleport only after the fade; for the server the enemies are gone at once.
        if (IsTeleporting(nodesDB)) return false;
        const IPlayerCommandComponent& commands = *nodesDB.TryGetSingletonNode<PlayerCommandNode>()->Command;
        // A command that waits counts as much as one that runs, so Update does not put its own in
        // place of a tap.
        return !Delays(_state->CurrentState) && !commands.IsBusy() && !commands.ReserveCommand;
    }

    bool HasEnemyTarget() const {
        const std::optional<int64_t> target = _field.TargetingUnitId();
        return target && _field.IsEnemy(*target);
    }

    void Attack() {
        const ActivatableWeapon* const weapon = _field.MainWeapon();
        // Without a normal skill there is nothing to strike with, and staying in the mode would
        // repeat this every frame.
        if (!weapon || !weapon->NormalSkill) return ChangeTo(Manual);
        ReserveCommand(nodesDB,
                       std::make_shared<PlayerUseWeaponSkillCommand>(
                           _field.TargetingUnitId(), weapon->MasterWeaponId, weapon->NormalSkill->SkillId));
    }

    bool SelectNearestEnemy() {
        const std::optional<int64_t> enemy = _field.TryGetNearestEnemyUnitId(_blackListUnitId);
        if (enemy)
            ReserveCommand(nodesDB, std::make_shared<PlayerSelectTargetCommand>(SelectSkillTarget, *enemy));
        return enemy.has_value();
    }

    void GiveUpTarget() {
        ChangeTo(Manual);
        _selectTarget.Next(this, PlayerSelectTargetCommand(), CancelSelectTarget);
    }

    bool OnReceivePlayerStartAutoCombatRequest() {
        if (!_state) return false;
        const PlayerState state = _state->CurrentState;
        // After the last blow the screen tells that the quest has ended.
        if (state == PlayerState::SystemInvincible) return false;
        // Asked before the town, because _isInTown speaks of the next area as soon as a teleport
        // step arrives.
        if (state == PlayerState::Teleporting) return Refuse(PanelRefusal::NotNow);
        if (_isInTown) return Refuse(PanelRefusal::InTown, "InTown");
        if (state == PlayerState::Harvesting) return Refuse(PanelRefusal::Harvesting);
        if (state == PlayerState::Emoting) return Refuse(PanelRefusal::Emoting);
        if (!_field.Own<MovableUnitNode>()) return false;
        ChangeTo(AutoCombat);
        // A player who is dead or using a skill leaves the search to Update. A chosen ally holds
        // the search back, but a chosen enemy does not.
        if (!Delays(state) && !HasAllyTarget()) SelectNearestEnemy();
        return true;
    }

    bool HasAllyTarget() const {
        const std::optional<int64_t> id = _field.TargetingUnitId();
        const auto* const target = id ? _field.TryGetNode<TouchableUnitNode>(*id) : nullptr;
        return target && target->Group->GroupId && !_field.IsEnemy(*id) && target->Touchable->IsTouchable();
    }

    void OnReceivePlayerStopAutoCombatRequest() {
        if (Mode() != AutoCombat) return;
        if (!HasEnemyTarget()) return ChangeTo(Manual);
        // A fight that has begun is fought to its end.
        if (_field.IsUnitInCombat(PlayerId())) return ChangeTo(SemiAutoCombat);
        // Stops the player where he stands, so that he does not walk on towards a target that is
        // given up right after.
        if (const auto* player = _field.Own<MovableUnitNode>())
            ReserveCommand(nodesDB, std::make_shared<PlayerStopMoveCommand>(player->Transform->Position()));
        GiveUpTarget();
    }

    const PlayerQueries _field{nodesDB};
    AutoCombatPanelMediator& _panel = Get<AutoCombatPanelMediator>();
    PlayerSelectTargetSequencer& _selectTarget = Get<PlayerSelectTargetSequencer>();
    PlayerAIFactory& _factory = Get<PlayerAIFactory>();
    Ref<IPlayerAIComponent> _ai;
    Ref<IPlayerStateComponent> _state;
    // Whose fights the player could not join.
    std::set<int64_t> _blackListUnitId;
    double _autoAISleepTimer = 0;
    // Learnt from teleport steps alone, so it is false until the first of them.
    bool _isInTown = false;
};
ENGINE(PlayerAIEngine);

}

}
