/*
 * Sets up a world in which the fixture itself answers the requests that a server would get. Moves,
 * stops and notifications go through callbacks that record them in the fixture's fields, where the
 * tests read them. The constructor then plays one whole teleport by hand, so that a test begins
 * with the player already standing in the meadow. Callbacks come first, teleport second and battle
 * status last.
 */
#include "tests/world/player/ControlTest.h"

#include "data/events/DialogEvents.h"
#include "foundation/EventBus.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/EmotionSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/mediators/units/TeleportMediator.h"

namespace World {

ControlTest::ControlTest() {
    using enum EngineId;
    MakeWorld({TeleportEngine,
               AreaBuildEngine,
               UnitAppearEngine,
               UnitMoveEngine,
               UnitTouchEngine,
               UnitInteractableEngine,
               ThirdPersonCameraEngine,
               PlayerAIEngine,
               PlayerCommandExecuteEngine,
               PlayerHarvestEngine,
               PlayerInputEngine,
               PlayerMoveEngine,
               PlayerSkillEngine,
               PlayerSkirmishEngine,
               PlayerStateEngine,
               PlayerTargetEngine,
               HarvestEngine,
               EmotionEngine,
               EmotionPanelEngine,
               WarpEngine,
               WarpViewBuildEngine,
               DestinationCursorEngine,
               TargetCursorEngine,
               XMarkCursorEngine,
               PlayerCursorEngine,
               Listener<PlayerUseWeaponSkillCommand>(ActiveWeaponPanelEngine),
               Listener<UnitMoveInfo, ExecuteEmotionInfo, StopEmotionInfo, PlayerWithdrawWeaponCommand>(
                   UnitViewActionEngine)});

    auto& moves = Get<PlayerMoveMediator>();
    // With grantsWalks on, the answer is given inside the request, before the call returns.
    // Otherwise the request stays open until a test answers it from walks.
    moves.RequestMove = [this](glm::vec3, const std::vector<glm::vec3>& corners, Facing facing,
                               MoveSuccessResponse success, MoveFailedResponse failed) {
        walks.push_back({corners, facing, success, failed});
        if (grantsWalks) success(6);
    };
    // A stop is only counted. Neither of its two answers is ever called.
    moves.RequestStopMove = [this](glm::vec3, glm::vec3, Facing, SuccessResponse, FailedResponse) {
        ++stops;
    };
    Foundation::EventBus::Subscribe<Tovanel::Events::SimpleNotificationEvent>(
        [this](Tovanel::Events::SimpleNotificationEvent& shown) {
            notifications.push_back(shown.MasterNotificationId);
            return true;
        });

    auto& teleports = Get<TeleportMediator>();
    // Must be set before the notices below, which start the teleport. The player's unit appears
    // between the success and the end of the appearance, all within one call.
    teleports.RequestLoadEnd = [&](int64_t id, SuccessResponse success, FailedResponse) {
        success();
        Units().NotifyPlayerAppear.Raise(id, {.UnitId = Player, .UnitGroupId = 1, .Race = Types::Race::Man});
        teleports.NotifyEndAppear.Raise(id);
    };
    teleports.NotifyTeleport.Raise(1, 2);
    teleports.NotifyBeginTeleport.Raise(
        {.NextAreaId = Meadow, .NextAreaLayoutId = 2, .NextMasterAreaId = 2, .TeleportId = 1});
    teleports.NotifyEndTeleport.Raise(1);
    using enum TeleportTaskFlag;
    // Nothing else in this constructor reports these three stages as done, so they are set by
    // hand. Or-ing them in keeps the flags that are already there.
    NodesDB().TryQueryNode<TeleportNode>(1)->TeleportInformation->TeleportTaskFlag |=
        PlayerAppearCompleted | VisibilityUpdateCompleted | LoadQuestSkitCompleted;
    StepUntil([&] { return !IsTeleporting(NodesDB()); });

    auto& status = Get<BattleStatusFactory>();
    status.BuildBattleStatusDeath(Player);
    status.BuildBattleStatusCombat(Player);
    status.BuildBattleStatusAnima(Player);
    status.BuildBattleStatusInvincible(Player);
    status.BuildBattleStatusMp(Player).Mp->SetMp(10, 10);
}

// The creature appears in the player's own area, and its death status is then built by hand under
// the same id. Unlike the player it gets no combat, anima or MP status here.
void ControlTest::AddCreature(int64_t id, const glm::vec3& position) {
    Units().NotifyCreatureAppear.Raise(Meadow, {id, 2, 1, 1, position, {}, false});
    Get<BattleStatusFactory>().BuildBattleStatusDeath(id);
}

// Both conditions must hold in the same frame: no command in work and no movement. The seconds are
// the limit handed on to StepUntil.
void ControlTest::WaitUntilIdle(double seconds) {
    StepUntil([&] { return !Commands().IsBusy() && !Field().IsMoving(); }, seconds);
}

}
