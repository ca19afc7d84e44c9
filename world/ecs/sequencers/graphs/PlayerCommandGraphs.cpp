/*
 * Wires the player's moves, target choice, skirmish entry and harvesting.
 * PlayerCommandExecuteEngine sends the commands, and the move, skirmish and harvest engines report
 * back to it with the same command types. Cursors, gauges and PlayerAIEngine are listed beside the
 * working engines, so they follow a command without asking for its state.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/ecs/sequencers/PlayerMoveSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"

namespace World {

using enum EngineId;

void PlayerMoveSequencer::Setup() {
    using enum PlayerMoveCondition::Value;
    // The reservation shows up in the cursors and the AI before PlayerMoveEngine is involved,
    // which is why cancelling it needs to reach only DestinationCursorEngine.
    From<PlayerMoveToDestinationCommand>(PlayerCommandExecuteEngine)
        .On(ReserveMoveDestination,
            {TargetCursorEngine, DestinationCursorEngine, HeadUpDisplayHarvestGaugeEngine, PlayerAIEngine})
        // PlayerStateEngine ends an emote, here and with a target.
        .On(MoveToDestination, {PlayerMoveEngine, PlayerStateEngine})
        .On(CancelReserveMoveDestination, {DestinationCursorEngine});
    From<PlayerStopMoveCommand>(PlayerCommandExecuteEngine).On(StopMove, {PlayerMoveEngine});
    // Unlike MoveToDestination, a forced move is not announced to PlayerStateEngine.
    From<PlayerForceMoveToDestinationCommand>(PlayerCommandExecuteEngine)
        .On(ForceMoveToDestination, {PlayerMoveEngine});
    // PathPartial goes to the cursor alone, so PlayerCommandExecuteEngine is told of a changed
    // destination or a failed move but not of a partial path.
    From<PlayerMoveToDestinationCommand>(PlayerMoveEngine)
        .On(ChangeDestination, {PlayerCommandExecuteEngine})
        .On(MoveFailed, {PlayerCommandExecuteEngine, DestinationCursorEngine})
        .On(PathPartial, {DestinationCursorEngine});
}

void PlayerSelectTargetSequencer::Setup() {
    using enum PlayerSelectTargetCondition::Value;
    From<PlayerSelectTargetCommand>(PlayerCommandExecuteEngine)
        .On(SelectSkillTarget,
            {PlayerTargetEngine, PlayerStateEngine, PlayerAIEngine, TargetCursorEngine,
             DestinationCursorEngine, QuestNavigationEngine, HeadUpDisplaySortOrderEngine,
             HeadUpDisplayHarvestGaugeEngine, HeadUpDisplayUnitNameEngine, HeadUpDisplayCreatureElementEngine,
             HeadUpDisplayHealthBarEngine, TutorialProgressEngine})
        .On(SelectHarvestTarget, {PlayerTargetEngine, TargetCursorEngine, DestinationCursorEngine,
                                  QuestNavigationEngine, HeadUpDisplayHarvestGaugeEngine});
    // The cancel comes from PlayerAIEngine, not from the command engine. Its receivers are a part
    // of the SelectSkillTarget list, so a display added there may need adding here too.
    From<PlayerSelectTargetCommand>(PlayerAIEngine)
        .On(CancelSelectTarget, {PlayerTargetEngine, TargetCursorEngine, HeadUpDisplayUnitNameEngine,
                                 HeadUpDisplayCreatureElementEngine, HeadUpDisplayHealthBarEngine});
}

void PlayerSkirmishSequencer::Setup() {
    using enum PlayerSkirmishCondition::Value;
    From<PlayerJoinSkirmishCommand>(PlayerCommandExecuteEngine)
        .On(RequestJoinSkirmish, {PlayerSkirmishEngine, UnitViewActionEngine});
    From<PlayerLeaveSkirmishCommand>(PlayerCommandExecuteEngine)
        .On(RequestLeaveSkirmish, {PlayerSkirmishEngine, UnitViewActionEngine, ActiveWeaponPanelEngine});
    // PlayerSkirmishEngine is not a receiver, so withdrawing the weapon has no success or failure
    // answer, unlike joining and leaving.
    From<PlayerWithdrawWeaponCommand>(PlayerCommandExecuteEngine)
        .On(RequestWithdrawWeapon, {UnitViewActionEngine, ActiveWeaponPanelEngine, PlayerAIEngine});
    // A refused join also reaches the target and cursor engines, which a granted one leaves alone.
    From<PlayerJoinSkirmishCommand>(PlayerSkirmishEngine)
        .On(RequestJoinSkirmishSuccess, {PlayerCommandExecuteEngine, PlayerAIEngine})
        .On(RequestJoinSkirmishFailed, {PlayerCommandExecuteEngine, PlayerAIEngine, PlayerTargetEngine,
                                        XMarkCursorEngine, TargetCursorEngine});
    From<PlayerLeaveSkirmishCommand>(PlayerSkirmishEngine)
        .On(RequestLeaveSkirmishSuccess, {PlayerCommandExecuteEngine, ActiveWeaponPanelEngine})
        // The view has put its weapon away with the request.
        .On(RequestLeaveSkirmishFailed, {PlayerCommandExecuteEngine, UnitViewActionEngine});
}

void PlayerHarvestSequencer::Setup() {
    using enum PlayerHarvestCondition::Value;
    // EndHarvest is separate from RequestEndHarvest: the request goes to PlayerHarvestEngine,
    // while EndHarvest goes to the target, cursor, gauge and view engines and gets no answer.
    From<PlayerHarvestCommand>(PlayerCommandExecuteEngine)
        .On({RequestBeginHarvest, RequestEndHarvest}, {PlayerHarvestEngine})
        .On(EndHarvest,
            {TargetCursorEngine, PlayerTargetEngine, HeadUpDisplayHarvestGaugeEngine, UnitViewActionEngine});
    From<PlayerHarvestCommand>(PlayerHarvestEngine)
        .On({RequestBeginHarvestSuccess, RequestBeginHarvestFailed, RequestEndHarvestSuccess,
             RequestEndHarvestFailed},
            {PlayerCommandExecuteEngine});
    From<HarvestObtainedItemInfo>(PlayerHarvestEngine)
        .On(ObtainedHarvestItem,
            {HeadUpDisplayHarvestBalloonEngine, MentionInvokeEngine, HeadUpDisplayHarvestGaugeEngine});
    // The type is shared with ObtainedHarvestItem, but this sender and condition update the gauge
    // without the balloon or a mention.
    From<HarvestObtainedItemInfo>(HarvestToolBagEngine)
        .On(UpdateHarvestGauge, {HeadUpDisplayHarvestGaugeEngine});
}

}
