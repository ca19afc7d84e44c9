/*
 * Moves the shown unit after its navigation agent: server notifications set the agent's speed and
 * goal, and Update brings the transform along each frame. A unit is in one of three modes, plain
 * following, resync after too wide a gap, or a jump across a link, and the flags in its movable
 * component tell which. Skills, stuns and death stop the agent where it is. Changes in moving and
 * jumping go out through the move sequencer.
 */
#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/mediators/units/UnitMoveMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// How far a unit may be shown from where the server says that its walk begins.
constexpr float PositionResyncRange = 1;

// Height is left out: a point 3 away in x, 5 in y and 4 in z is at distance 5.
float GroundDistance(const glm::vec3& a, const glm::vec3& b) {
    return glm::length((a - b) * glm::vec3(1, 0, 1));
}

// The step is measured on the ground; the height comes along.
glm::vec3 SimulateMove(const glm::vec3& current, const glm::vec3& destination, float step) {
    // From (0, 0, 0) to (4, 2, 0) with step 1 the distance is 4, so a quarter of the way is
    // covered, to (1, 0.5, 0). Straight above or below the goal the distance is 0 and cannot be
    // divided by, so the step is then spent on the height.
    const float distance = GroundDistance(current, destination);
    return distance > 0 ? Lerp(current, destination, step / distance)
                        : MoveTowards(current, destination, step);
}

// Lets others walk as the server says, and keeps every unit where its agent is, facing its way.
class UnitMoveEngine
    : public Engine,
      public Follows<MovableUnitNode>,
      public Steps<ChargeSkillInfo, EnchantAddInfo, UnitDeadInfo, StartExecuteUnitSkillInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyUnitMove += Bind<&UnitMoveEngine::OnReceiveUnitMoveNotify>(this);
    }

    // Update passes over units whose agent is disabled, so without this the unit would not be
    // moved here.
    void AddNode(MovableUnitNode& unit) override { unit.Movable->NavAgent->SetEnabled(true); }

    void Step(ChargeSkillInfo& skill, int) override { StopMoveUnit(skill.UnitId); }
    void Step(StartExecuteUnitSkillInfo& skill, int) override { StopMoveUnit(skill.UnitId); }
    void Step(UnitDeadInfo& unit, int) override { StopMoveUnit(unit.UnitId); }
    void Step(EnchantAddInfo& enchant, int) override {
        if (enchant.EffectType == Types::EnchantEffect::Stun) StopMoveUnit(enchant.TargetUnitId);
    }

    void Update() override {
        for (MovableUnitNode& unit : nodesDB.QueryNodes<MovableUnitNode>()) {
            IMovableUnitComponent& movable = *unit.Movable;
            if (!movable.NavAgent->IsEnabled()) continue;
            if (movable.IsResyncPosition) {
                UpdateResyncPosition(unit);
            } else {
                UpdateJump(unit);
                // UpdateJump may just have begun a jump, with the agent already at the far end.
                // Following it now would make the unit leap there, so IsJump is read only after
                // that call.
                if (!movable.IsJump) MoveTo(unit, movable.NavAgent->NextPosition());
            }
            // Must come before UpdateLookDirection, which reads the IsMoving set here.
            UpdateMoveState(unit);
            UpdateLookDirection(unit);
        }
    }

  private:
    void OnReceiveUnitMoveNotify(int64_t unitId, float speed, const glm::vec3& start, const glm::vec3& end) {
        const auto* const unit = nodesDB.TryQueryNode<MovableUnitNode>(unitId);
        if (!unit) return;
        IMovableUnitComponent& movable = *unit->Movable;
        NavigationAgent& agent = *movable.NavAgent;
        agent.speed = speed;
        // For the player's own unit only the speed is taken from the server; goal and position are
        // left alone.
        if (unitId == PlayerId()) return;
        agent.stoppingDistance = 0;
        // The goal is also kept in the component, because UpdateJump hands it to the agent again
        // on landing.
        agent.SetDestination(movable.Destination = end);
        // Shown at x 1.5 with a start at x 3, the gap of 1.5 is over the range: the agent is put
        // at the start and the unit catches up in Update. With a gap of 0.5 nothing is corrected.
        // A jump under way is given up, or its old landing point would pull the unit back after
        // the resync.
        if (glm::distance(unit->Transform->Position(), start) > PositionResyncRange) {
            movable.IsResyncPosition = true;
            agent.SetNextPosition(start);
            movable.JumpEndPosition.reset();
            movable.IsJump = false;
        }
        // Where a jump ends the agent waits for its unit, or that would leap after it.
        agent.SetStopped(movable.IsJump);
    }

    // In mid-jump, where it lands.
    void StopMoveUnit(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<MovableUnitNode>(unitId);
        if (!unit) return;
        IMovableUnitComponent& movable = *unit->Movable;
        // During a jump the agent is already past the link, so its next position is the landing
        // point. The goal has to be replaced as well as the agent stopped, since landing lifts the
        // stop and the unit would otherwise walk on to its old goal.
        movable.Destination = movable.NavAgent->NextPosition();
        movable.NavAgent->SetStopped(true);
        movable.NavAgent->SetDestination(movable.Destination);
    }

    static void MoveTo(const MovableUnitNode& unit, const glm::vec3& position) {
        if (position != unit.Transform->Position()) unit.Transform->Transform().SetWorldPosition(position);
    }

    // The wider the gap, the faster it closes.
    static void UpdateResyncPosition(const MovableUnitNode& unit) {
        const NavigationAgent& agent = *unit.Movable->NavAgent;
        const glm::vec3 shown = unit.Transform->Position(), target = agent.NextPosition();
        // The speed keeps pace with the walking agent, and the gap is added to catch up with it. A
        // gap of 3 at speed 2 and a frame of 0.02 seconds gives a step of 0.1.
        const float step = (GroundDistance(shown, target) + agent.speed) * float(Clock::GameDelta());
        MoveTo(unit, SimulateMove(shown, target, step));
        if (Same(unit.Transform->Position(), target)) unit.Movable->IsResyncPosition = false;
    }

    // The agent is at the link's end at once and waits there for its unit.
    void UpdateJump(const MovableUnitNode& unit) {
        IMovableUnitComponent& movable = *unit.Movable;
        NavigationAgent& agent = *movable.NavAgent;
        // IsJump keeps a jump that is under way from being started a second time.
        if (agent.OnLink() && !movable.IsJump) {
            const glm::vec3 end = agent.LinkEnd() + glm::vec3(0, agent.baseOffset, 0);
            // The landing point is sampled from the raised link end, which itself serves if
            // sampling yields nothing. It has to be read before CompleteLink takes the agent off
            // the link.
            movable.JumpEndPosition = Navigation::Sample(end, 1).value_or(end);
            movable.IsJump = true;
            agent.SetStopped(true);
            agent.CompleteLink();
            Tell(unit, UnitMoveCondition::StartJump);
        }
        if (!movable.JumpEndPosition) return;
        const glm::vec3 shown = unit.Transform->Position();
        if (!Same(shown, *movable.JumpEndPosition))
            return MoveTo(
                unit, SimulateMove(shown, *movable.JumpEndPosition, agent.speed * float(Clock::GameDelta())));
        movable.JumpEndPosition.reset();
        movable.IsJump = false;
        // Another unit may have been given a new goal while in the air, so it is set again. The
        // player's Destination is written here only by StopMoveUnit and could be out of date.
        if (unit.ID != PlayerId()) agent.SetDestination(movable.Destination);
        agent.SetStopped(false);
    }

    void UpdateMoveState(const MovableUnitNode& unit) {
        const bool isMoving = unit.Movable->NavAgent->RemainingDistance() > 0;
        // The exchange stores the new state and compares it with the old, so a step goes out only
        // on a change and already carries the new IsMoving.
        if (std::exchange(unit.Movable->IsMoving, isMoving) != isMoving)
            Tell(unit, isMoving ? UnitMoveCondition::StartMove : UnitMoveCondition::StopMove);
    }

    void UpdateLookDirection(const MovableUnitNode& unit) const {
        if (!unit.Movable->IsMoving) return;
        const NavigationAgent& agent = *unit.Movable->NavAgent;
        const auto* const view = nodesDB.TryQueryNode<UnitViewNode>(unit.ID);
        const float x = unit.Transform->Position().x;
        // Within 0.1 of the goal in x the unit keeps its facing, so small differences at the end
        // do not turn it round.
        if (!view || std::abs(x - agent.Destination().x) < 0.1f) return;
        // In a jump it looks to the landing point, otherwise to the agent's next steering point,
        // which may lie the other way from the final goal.
        const float towards = unit.Movable->JumpEndPosition.value_or(agent.SteeringTarget()).x;
        if (towards != x) view->View->UnitView->SetFacing(x < towards ? Facing::Right : Facing::Left);
    }

    void Tell(const MovableUnitNode& unit, int condition) {
        _moveSequencer.Next(this, UnitMoveInfo{unit.Movable->IsJump, unit.Movable->IsMoving, unit.ID},
                            condition);
    }

    UnitMoveMediator& _server = Get<UnitMoveMediator>();
    UnitMoveSequencer& _moveSequencer = Get<UnitMoveSequencer>();
};

ENGINE(UnitMoveEngine);

}

}
