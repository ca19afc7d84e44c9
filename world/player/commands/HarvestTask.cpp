/*
 * Carries a harvest from the walk to the point through to its end as a chain of steps. Code that
 * wants another step writes _steps.Next, and Execute takes it up through Advance. Enter then sends
 * the request that belongs to the step, and the answer picks the step after it. _isHarvesting
 * holds the server's view apart from the steps, since the server can end a harvest while a request
 * is still open.
 */
#include "world/player/commands/HarvestTask.h"

#include "platform/core/Log.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/views/LegacyUnit.h"

namespace World {

// Prepare is repeated at each Execute while it is the current step, because it waits for
// conditions; requests go out from Enter only when Advance reports a new step.
void HarvestTask::Execute() {
    if (_steps.Advance()) Enter();
    if (_steps.Current == HarvestStep::Prepare) Prepare();
    if (_steps.Current == HarvestStep::EndHarvest) End();
}

void HarvestTask::Enter() {
    using enum HarvestStep;
    if (_steps.Current == RequestLeaveSkirmish) {
        Parent.RequestLeaveSkirmish(
            {}, Answered([this](int condition) {
                // RequestEnd may have chosen another step while the answer was on its way, and a
                // late answer must not overwrite that.
                if (!_steps.RestsIn(RequestLeaveSkirmish)) return;
                // Success leads back to Prepare and not straight to the request, so that area,
                // movement and stun are checked again.
                _steps.Next =
                    condition == PlayerSkirmishCondition::RequestLeaveSkirmishSuccess ? Prepare : EndHarvest;
            }));
    } else if (_steps.Current == RequestBeginHarvest) {
        Parent.RequestBeginHarvest(*_command,
                                   Answered([this](int condition) { OnBeginAnswered(condition); }));
    } else if (_steps.Current == RequestEndHarvest) {
        Parent.RequestEndHarvest(*_command, Answered([this](int condition) {
            // A refused end returns to Harvesting only while the server still harvests. If
            // OnServerEnded came first, _isHarvesting is false and the refusal ends the task too.
            const bool goesOn =
                _isHarvesting && condition != PlayerHarvestCondition::RequestEndHarvestSuccess;
            _steps.Next = goesOn ? Harvesting : EndHarvest;
        }));
    }
}

void HarvestTask::Prepare() {
    const auto* const player = Field.Own<UnitViewNode>();
    const auto* const point = Field.TryGetNode<InteractableUnitNode>(_command->HarvestUnitId);
    if (!player || !point) {
        _steps.Next = HarvestStep::EndHarvest;
        return;
    }
    // The approach runs in place of this task. Once it has finished, Prepare checks the area again
    // and may start another.
    if (!point->Interactable->InteractableRange.Contains(player->Transform->Position()))
        return Parent.ExecuteSubCommand(std::make_shared<PlayerMoveToHarvestTargetCommand>(point->ID));
    // Moving, stunned, or not yet idle: the step stays at Prepare and the checks are made again.
    if (Field.IsMoving() || Field.IsUnitStun(player->ID)) return;

    const LegacyUnit& view = *player->View->UnitView;
    if (Field.IsUnitInCombat(player->ID)) {
        _steps.Next = HarvestStep::RequestLeaveSkirmish;
    } else if (view.IsActiveModel() && view.CurrentStateIs(UnitControllerState::Idle)) {
        _steps.Next = HarvestStep::RequestBeginHarvest;
    }
}

void HarvestTask::OnBeginAnswered(int condition) {
    // Noted even if the step has changed meanwhile. When RequestEnd was called before the answer,
    // a success keeps Next at RequestEndHarvest, so the harvest just begun is ended again.
    _isHarvesting = condition == PlayerHarvestCondition::RequestBeginHarvestSuccess;
    if (!_isHarvesting) {
        _steps.Next = HarvestStep::EndHarvest;
        return;
    }
    Log::Info("Begin Harvest");
    if (_steps.RestsIn(HarvestStep::RequestBeginHarvest)) _steps.Next = HarvestStep::Harvesting;
}

void HarvestTask::End() {
    Finish();
    Parent.EndHarvest(*_command);
    Log::Info("End Harvest");
}

// During Prepare, putting the weapon away runs as a sub task and the harvest goes on after it.
// While a request is open every command is refused. When harvesting, a new target, a move, a skill
// or food asks for the end and is reserved.
InterruptResult HarvestTask::TryInterrupt(IPlayerCommand& command) {
    const CommandType type = command.CommandType();
    if (_steps.Current == HarvestStep::Prepare) {
        if (type == CommandType::UseFood) {
            _steps.Next = HarvestStep::EndHarvest;
            return ReserveAsNextTask;
        }
        if (type != CommandType::WithdrawWeapon) return Success;
        Parent.ExecuteSubCommand(command.shared_from_this());
        return Failed;
    }
    if (_steps.Current != HarvestStep::Harvesting) return Failed;

    if (type == CommandType::SelectTarget) {
        const auto& selection = static_cast<PlayerSelectTargetCommand&>(command);
        if (selection.SelectTargetCondition == PlayerSelectTargetCondition::SelectHarvestTarget &&
            selection.TargetUnitId == _command->HarvestUnitId) {
            Parent.SelectTarget(selection);
            return Failed;
        }
    } else if (type != CommandType::MoveToDestination && type != CommandType::UseWeaponSkill &&
               type != CommandType::UseFood) {
        return Failed;
    }
    RequestEnd();
    return ReserveAsNextTask;
}

// Sends the end request at once instead of waiting for the next Execute. Nothing is sent when the
// server is not harvesting or the end has already been asked for.
void HarvestTask::ForceEnd() {
    if (_isHarvesting && _steps.Current <= HarvestStep::Harvesting)
        Parent.RequestEndHarvest(*_command, Answered([this](int) { End(); }));
}

// Starts with both steps at Harvesting, so no begin request goes out. As no answer will come
// either, _isHarvesting is set here.
void HarvestTask::SkipToHarvesting() {
    _steps = {HarvestStep::Harvesting, HarvestStep::Harvesting};
    _isHarvesting = true;
}

// Once the request has gone out, its answer decides.
void HarvestTask::RequestEnd() {
    // Relies on the order of HarvestStep: the steps up to Harvesting come before
    // RequestEndHarvest. The end is requested from Prepare too, where a refusal leads to
    // EndHarvest because _isHarvesting is false.
    if (_steps.Current < HarvestStep::RequestEndHarvest && _steps.Next != HarvestStep::EndHarvest)
        _steps.Next = HarvestStep::RequestEndHarvest;
}

// The flag is cleared first, so whatever the end request raised below is answered, the task goes
// on to EndHarvest.
void HarvestTask::OnServerEnded() {
    _isHarvesting = false;
    // Its own request has just been refused, and there is nothing to go back to.
    if (_steps.Current == HarvestStep::RequestEndHarvest && _steps.Next == HarvestStep::Harvesting)
        _steps.Next = HarvestStep::EndHarvest;
    RequestEnd();
}

}
