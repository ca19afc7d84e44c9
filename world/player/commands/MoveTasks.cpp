/*
 * Carries out walks, the choice of a target, and putting the weapon away. The walking tasks
 * compare the unit's destination with the command's, send a move through Parent while they differ,
 * and finish when he stands still with the right one. Choosing a target is done in a single
 * Execute. The weapon task sends its request once and then watches the view until the weapon is
 * away.
 */
#include "world/player/commands/MoveTasks.h"

#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

constexpr float GroundSearchRadius = 5;
// A view that is kept busy with something else may never be seen to do it.
constexpr double LongestWaitForSheathing = 4;

}

MoveToDestinationTask::MoveToDestinationTask(IPlayerCommandExecutor& parent, Command& command)
    : PlayerCommandExecuteTask(parent), _command(command.Kept()) {
    // The destination is announced as reserved before the walk begins; ForceEnd takes this back.
    if (Field.Own<UnitViewNode>()) {
        Parent.ReserveMoveDestination(*_command);
    } else {
        Finish();
    }
}

void MoveToDestinationTask::Execute() {
    const auto* const player = Field.Own<UnitViewNode>();
    if (!player) return Finish();
    if (!Field.CanSetOff()) return;

    IMovableUnitComponent& movable = *player->Movable;
    // The first Execute after a new destination sends the move even if the unit already holds that
    // destination, perhaps from an earlier walk. After that, the same destination without movement
    // means that he has arrived or stopped.
    if (std::exchange(_hasSetOff, true) && Same(movable.Destination, _command->Destination)) {
        if (!movable.IsMoving) Finish();
        return;
    }
    // The ground point goes into both the unit and the command, so the comparison above finds them
    // equal next time. With no ground within 5, the command keeps the point it has.
    if (const auto ground = Navigation::Sample(_command->Destination, GroundSearchRadius))
        movable.Destination = _command->Destination = *ground;
    Parent.MoveToDestination(*_command);
}

InterruptResult MoveToDestinationTask::TryInterrupt(IPlayerCommand& command) {
    switch (command.CommandType()) {
        case CommandType::MoveToDestination:
            ChangeDestination(static_cast<Command&>(command));
            // Makes the next Execute send the new move. ChangeDestination does not do this itself,
            // because the engine also calls it with the answer to a move already sent.
            _hasSetOff = false;
            return Failed;
        case CommandType::StopMove:
            EndMove();
            return ReserveAsNextTask;
        case CommandType::WithdrawWeapon:
            Parent.StopMove();
            Parent.ExecuteSubCommand(command.shared_from_this());
            return Failed;
        case CommandType::UseEmotion:
            return Failed;
        default:
            ForceEnd();
            return Success;
    }
}

void MoveToDestinationTask::ChangeDestination(Command& command) {
    _command = command.Kept();
    Parent.ReserveMoveDestination(*_command);
}

void MoveToDestinationTask::EndMove() {
    ForceEnd();
    Parent.StopMove();
    Finish();
}

// Sends the move again at each Execute until the unit has taken over the destination, then waits
// for him to stand still. Nothing happens during a jump.
void ForceMoveToDestinationTask::Execute() {
    const auto* const player = Field.Own<MovableUnitNode>();
    if (!player) return Finish();
    if (Field.IsJumping()) return;
    if (!Same(player->Movable->Destination, _command->Destination))
        return Parent.ForceMoveToDestination(*_command);
    if (!Field.IsMoving()) Finish();
}

void SelectTargetTask::Execute() {
    Parent.SelectTarget(*_command);
    // The harvest is only placed as the next task, and only if none is reserved.
    if (_command->SelectTargetCondition == PlayerSelectTargetCondition::SelectHarvestTarget)
        Parent.AddHarvestTaskIfReserveTaskEmpty(_command->TargetUnitId);
    Finish();
}

void WithdrawWeaponTask::Execute() {
    if (Field.IsJumping()) return;
    const auto* const player = Field.Own<UnitViewNode>();
    // In a fight that has begun meanwhile nothing would draw the weapon again.
    if (!player || !player->View->UnitView->IsActiveModel() || Field.IsUnitInCombat(player->ID))
        return Finish();
    const LegacyUnit& view = *player->View->UnitView;
    if (view.IsDead()) return;

    Parent.StopMove();
    // The stop above is repeated at each Execute, but the request goes out once; its time also
    // starts the longest wait.
    if (!_requestedAt) {
        _requestedAt = Clock::GameTime();
        Parent.RequestWithdrawWeapon(*_command);
    }
    // Finishes when sheathing was seen and is over, when the view is idle and out of combat, or
    // when the wait has run out: requested at 10, it gives up after 14.
    if (view.CurrentStateIs(UnitControllerState::SheatheWeapon)) {
        _isStartedWithdrawWeapon = true;
    } else if (_isStartedWithdrawWeapon ||
               (view.CurrentStateIs(UnitControllerState::Idle) && !view.IsInCombat()) ||
               Clock::GameTime() > *_requestedAt + LongestWaitForSheathing) {
        Finish();
    }
}

}
