/*
 * Walks the player up to a skill target or into a harvest area. Each Execute reads the field
 * afresh and then finishes, waits, or sends a move through Parent; a task whose target is missing
 * finishes in its constructor. TryInterrupt weighs a newer command against the walk: some are
 * refused, others end it and are reserved to follow. The skill approach plans again as its target
 * moves, while the harvest approach keeps the one spot it chose at the start.
 */
#include "world/player/commands/ApproachTasks.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/VectorRules.h"
#include "platform/frame/Random.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Layers.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"

namespace World {

namespace {

using enum PlayerSelectTargetCondition::Value;

// So far a target moves before the way to it is planned again.
constexpr float DistanceCheckInterval = 1;

// Picks a random point around the centre of the area and drops it to the ground. The offset is at
// most 0.45 of the size to either side, so a width of 10 gives -4.5 to 4.5. The result is empty
// when the ray meets no terrain or no walkable ground lies within 128 of the hit.
std::optional<glm::vec3> RandomGroundIn(const Bounds3& area) {
    constexpr float Spread = 0.45f, Above = 50, GroundSearchRadius = 128;
    const glm::vec3 size = area.Size();
    const glm::vec3 from = area.Center + glm::vec3{size.x * Random::Range(-Spread, Spread), Above,
                                                   size.z * Random::Range(-Spread, Spread)};
    // The ray starts 50 above the centre and is 100 long, so it also finds ground up to 50 below
    // the centre.
    const auto hit = Physics::Ray({from, {0, -1, 0}}, 2 * Above, Layers::Mask(Layers::TerrainCollision));
    return hit ? Navigation::Sample(hit->Point, GroundSearchRadius) : std::nullopt;
}

}

MoveToSkillTargetTask::MoveToSkillTargetTask(IPlayerCommandExecutor& parent, Command& command)
    : PlayerCommandExecuteTask(parent), _targetId(command.MainTargetUnitId) {
    const auto* const skill = Data::Master().SkillTable->Find(command.MasterSkillId);
    if (skill) _range = skill->Range;
    // An unknown skill leaves the range at zero, which must not be used for planning, so the task
    // ends here.
    if (!skill || !Field.TryGetNode<UnitViewNode>(_targetId)) Finish();
}

void MoveToSkillTargetTask::Execute() {
    const auto* const player = Field.Own<UnitViewNode>();
    if (!player) return Finish();
    // Not being able to set off is no reason to give up: the task stays and asks again at the next
    // Execute.
    if (!Field.CanSetOff()) return;

    const auto* const target = Field.TryGetNode<UnitViewNode>(_targetId);
    const auto* const body = Field.TryGetNode<TouchableUnitNode>(_targetId);
    if (!target || !body || !body->Touchable->IsTouchable()) return Finish();

    const glm::vec3 place = player->Transform->Position(), position = target->Transform->Position();
    const bool isInReach = Field.CheckSkillRange(_range, player->ID, _targetId);
    // The last move was planned within reach, to find room. It is walked to its end, and the task
    // finishes only once he stands still.
    if (isInReach && _isMakingRoom) {
        if (!Field.IsMoving()) Finish();
        return;
    }
    std::optional<glm::vec3> point;
    // Reach alone does not end the approach. FindRoom may name a better place to walk to first;
    // without one he stays where he is and the task is done.
    if (isInReach) {
        point = Field.FindRoom(place, _range, *target);
        if (!point) return Finish();
    } else if (Field.IsMoving() && _lastTargetPosition &&
               glm::distance(position, *_lastTargetPosition) <= DistanceCheckInterval) {
        // Another may have set off for the same place at the same moment.
        point = Field.FindRoom(player->Movable->Destination, _range, *target);
        // The walk under way stays good. Returning here leaves _lastTargetPosition as it was, so
        // small moves of the target add up: after 0.6 and another 0.6 in one direction the
        // distance is 1.2, above the limit of 1, and the way is planned anew.
        if (!point) return;
    } else {
        point = Field.FindPlace(_range, *target);
    }
    // Set anew with each plan, so a target that gets out of reach while he makes room is followed
    // again.
    _isMakingRoom = isInReach;
    _lastTargetPosition = position;
    PlayerMoveToDestinationCommand move(*point);
    // When the place found is where he stands already, no move is sent.
    if (!Same(move.Destination, place)) Parent.MoveToDestination(move);
}

InterruptResult MoveToSkillTargetTask::TryInterrupt(IPlayerCommand& command) {
    // Answered before anything else, without finishing the approach or stopping the walk.
    if (command.CommandType() == CommandType::WithdrawWeapon) return Success;
    if (!GivesWayTo(command)) return Failed;
    Finish();
    if (!Field.IsJumping()) Parent.StopMove();
    return ReserveAsNextTask;
}

// Tells which commands end the approach. Choosing another skill target does, choosing the same one
// does not: with _targetId 7, a selection of 8 gives way and one of 7 is refused. A harvest target
// or food counts only outside combat.
bool MoveToSkillTargetTask::GivesWayTo(IPlayerCommand& command) const {
    const bool isInCombat = Field.IsUnitInCombat(Field.PlayerId());
    switch (command.CommandType()) {
        case CommandType::SelectTarget: {
            const auto& selection = static_cast<PlayerSelectTargetCommand&>(command);
            if (selection.SelectTargetCondition == SelectSkillTarget)
                return selection.TargetUnitId != _targetId;
            return selection.SelectTargetCondition == SelectHarvestTarget && !isInCombat;
        }
        case CommandType::UseFood:
            return !isInCombat;
        case CommandType::MoveToDestination:
        case CommandType::UseWeaponSkill:
        case CommandType::StopMove:
            return true;
        default:
            return false;
    }
}

// The spot is drawn once and kept for the life of the task. If he ends up outside the area all the
// same, HarvestTask::Prepare starts a new approach, which draws another.
MoveToHarvestTargetTask::MoveToHarvestTargetTask(IPlayerCommandExecutor& parent, Command& command)
    : PlayerCommandExecuteTask(parent), _harvestUnitId(command.HarvestUnitId) {
    const auto* const point = Field.TryGetNode<InteractableUnitNode>(_harvestUnitId);
    const auto spot = point ? RandomGroundIn(point->Interactable->InteractableRange) : std::nullopt;
    if (spot) {
        _destination = *spot;
    } else {
        Finish();
    }
}

// Finishes as soon as he is inside the area, even short of the spot. No stop is sent then, so the
// walk may run on, and HarvestTask::Prepare waits until he stands.
void MoveToHarvestTargetTask::Execute() {
    const auto* const player = Field.Own<UnitViewNode>();
    if (!player) return Finish();
    if (!Field.CanSetOff()) return;

    const auto* const point = Field.TryGetNode<InteractableUnitNode>(_harvestUnitId);
    const glm::vec3 position = player->Transform->Position();
    // The ground nearest to the spot may lie outside the area: the next approach tries another.
    if (!point || point->Interactable->InteractableRange.Contains(position) || Same(position, _destination))
        return Finish();
    // He is on his way already, so the same move is not sent again.
    if (Field.IsMoving() && Same(player->Movable->Destination, _destination)) return;
    PlayerMoveToDestinationCommand move(_destination);
    Parent.MoveToDestination(move);
}

InterruptResult MoveToHarvestTargetTask::TryInterrupt(IPlayerCommand& command) {
    switch (command.CommandType()) {
        case CommandType::WithdrawWeapon:
            return ReserveAsNextTask;
        case CommandType::SelectTarget:
            return OnSelection(static_cast<PlayerSelectTargetCommand&>(command));
        case CommandType::MoveToDestination:
            return Success;
        case CommandType::StopMove:
        case CommandType::UseWeaponSkill:
            return StopAndGiveWay();
        case CommandType::UseFood:
            return Field.IsUnitInCombat(Field.PlayerId()) ? Failed : StopAndGiveWay();
        default:
            return Failed;
    }
}

// Choosing the same point again is passed on to the receivers but leaves the walk alone. Another
// harvest point ends the task without a stop. An id that has no visible node, or is of another
// kind, is refused.
InterruptResult MoveToHarvestTargetTask::OnSelection(const PlayerSelectTargetCommand& selection) {
    if (selection.SelectTargetCondition == SelectSkillTarget) return StopAndGiveWay();
    if (selection.SelectTargetCondition != SelectHarvestTarget) return Failed;
    if (selection.TargetUnitId == _harvestUnitId) {
        Parent.SelectTarget(selection);
        return Failed;
    }
    const auto* const other = Field.TryGetNode<VisibleUnitNode>(selection.TargetUnitId);
    if (!other || other->Visible->UnitKind != UnitKind::Harvest) return Failed;
    Finish();
    return ReserveAsNextTask;
}

// The stop is left out during a jump; the task ends either way.
InterruptResult MoveToHarvestTargetTask::StopAndGiveWay() {
    Finish();
    if (!Field.IsJumping()) Parent.StopMove();
    return ReserveAsNextTask;
}

// Unlike StopAndGiveWay this asks for the stop even in a jump, for which the engine's StopMove
// names the end of the jump as the place.
void MoveToHarvestTargetTask::EndMove() {
    Parent.StopMove();
    Finish();
}

}
