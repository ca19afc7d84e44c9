/*
 * Supplies the food's part of the steps that UseSkillTask runs: the checks before use, the request
 * and the notice that the food was eaten. A food aimed at an enemy goes through the base's
 * preparation, any other through PrepareUnaimed. Both stay in Prepare, execution after execution,
 * until CanUse agrees or the task fails.
 */
#include "world/player/commands/UseFoodTask.h"

#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"

namespace World {

UseFoodTask::UseFoodTask(IPlayerCommandExecutor& parent, Command& command)
    : UseSkillTask(parent),
      _command(command.Kept()),
      _activatableFood(Field.TryGetActivatableFood(command.MasterFoodId)) {
    if (!_activatableFood || !Field.Own<PlayerTargetNode>()) Finish();
}

UseSkillTask::Skill UseFoodTask::ActiveSkill() const {
    const Data::SkillTable::Skill& skill = *_activatableFood->Skill;
    return {skill.ID, skill.MainTarget, skill.Range};
}

void UseFoodTask::AnnounceReservation() {
    if (!std::exchange(_isReservedUseFood, true)) Parent.ReserveUseFood(*_command);
}

void UseFoodTask::PrepareUnaimed() {
    std::optional<int64_t>& target = _command->MainTargetUnitId;
    if (!target) target = Field.PlayerId();
    if (ActiveSkill().MainTargetType != Types::SkillMainTarget::Self ||
        _activatableFood->AvailableAmount < 1 || Field.IsUnitDead(*target))
        return Fail();
    AnnounceReservation();
    if (!Field.IsUnitStun(Field.PlayerId()) && CanUse()) _steps.Next = Step::RequestUse;
}

bool UseFoodTask::CanUse() {
    if (!Field.Own<UnitViewNode>()) {
        Fail();
        return false;
    }
    // False without Fail only means not yet. Movement is stopped after this test, so a player
    // waiting for the food can keep walking.
    if (_activatableFood->ReusableTime >= Field.ServerNow() || Field.IsJumping()) return false;
    Parent.StopMove();
    return !Field.IsMoving();
}

void UseFoodTask::RequestUse() {
    Parent.RequestUseFood(*_command, Answered([this](int condition) {
        OnUseAnswered(condition == PlayerUseFoodCondition::RequestUseFoodSuccess);
    }));
}

void UseFoodTask::UseFoodFinished(int32_t masterFoodId, int32_t masterSkillId) {
    // IsFinished is tested first because a task built without a food is finished from the start,
    // and ActiveSkill would dereference null.
    if (IsFinished() || masterFoodId != _command->MasterFoodId ||
        masterSkillId != ActiveSkill().MasterSkillId)
        return;
    _isEaten = true;
    _steps.Next = Step::UseFinished;
}

InterruptResult UseFoodTask::TryInterrupt(IPlayerCommand& command) {
    if (_steps.Current >= Step::RequestUse) return ReserveAsNextTask;
    if (_steps.Current != Step::Prepare || command.CommandType() == CommandType::UseEmotion) return Failed;
    if (!IsStarted()) {
        ForceEnd();
        return Success;
    }
    // A task that followed another is not ended here: UseFailed announces the cancellation at the
    // next execution, and the new command follows.
    Fail();
    return ReserveAsNextTask;
}

}
