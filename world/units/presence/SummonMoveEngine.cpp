/*
 * Makes summons follow their owners through their navigation agents. The appear step takes the
 * walking speed from the servant's row; Update then measures the distance to the owner and warps
 * the summon, sets it walking or leaves it where it is. A charge step halts the agent and raises
 * IsSkillAction, which keeps Update away until the charge is cancelled or the action has finished.
 */
#include "app/session/ErrorHandler.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

constexpr float CharacterDefaultMoveSpeed = 3.5f;
// From its owner: where a summon ends its walk, sets out, and is fetched at once.
constexpr float StopDistance = 1.5f, MaxDistanceFromOwner = 3, WarpDistance = 10;
// Nearer than this, one of the two hides the other.
constexpr float RoomBeside = 1;

// Keeps summons near their owners, unless they are using a skill.
class SummonMoveEngine
    : public Engine,
      public Steps<SummonAppearInfo, ChargeSkillInfo, CancelChargeSkillInfo, SkillActionFinishedInfo> {
  public:
    using Engine::Engine;

    void Step(SummonAppearInfo& info, int) override {
        const auto* const summon = nodesDB.TryQueryNode<SummonableNode>(info.UnitId);
        if (!summon) return;
        const auto* const servant = Data::Master().ExcelServantTable->Find(info.MasterServantId);
        summon->Movable->NavAgent->speed = servant ? float(servant->MoveSpeed) : CharacterDefaultMoveSpeed;
        if (!servant)
            return App::ErrorHandler::AddDevError("Missing Servant Data Id<{0}>", {info.MasterServantId});
        // Kept apart from the agent's own speed, because Walk overwrites that one with this value
        // plus some haste.
        summon->Summonable->DefaultMoveSpeed = float(servant->MoveSpeed);
    }

    void Step(ChargeSkillInfo& skill, int) override {
        const auto* const summon = nodesDB.TryQueryNode<SummonableNode>(skill.UnitId);
        if (!summon) return;
        summon->Summonable->IsSkillAction = true;
        NavigationAgent& agent = *summon->Movable->NavAgent;
        agent.SetStopped(true);
        agent.stoppingDistance = 0;
        // The summon's own position replaces the old destination, so nothing is left of an earlier
        // path.
        agent.SetDestination(summon->Movable->Destination = summon->Transform->Position());
    }

    void Step(CancelChargeSkillInfo& skill, int) override { EndSkill(skill.UnitId); }
    void Step(SkillActionFinishedInfo& skill, int) override { EndSkill(skill.UnitId); }

    void Update() override {
        for (const SummonableNode& summon : nodesDB.QueryNodes<SummonableNode>()) {
            if (summon.Summonable->IsSkillAction || summon.Movable->IsJump) continue;
            if (const auto* owner = nodesDB.TryQueryNode<MovableUnitNode>(summon.Summonable->OwnerId))
                Follow(summon, *owner);
        }
    }

  private:
    void Follow(const SummonableNode& summon, const MovableUnitNode& owner) const {
        const glm::vec3 place = owner.Transform->Position();
        // Height is left out, so a summon straight above or below its owner counts as near.
        const glm::vec3 offset = (summon.Transform->Position() - place) * glm::vec3(1, 0, 1);
        const float distance = glm::length(offset);
        if (distance > WarpDistance) return summon.Movable->NavAgent->Warp(place);
        if (distance > MaxDistanceFromOwner) {
            // At distance 7 the summon heads for a point 1.5 from the owner, on its own side, with
            // 7 - 3 = 4 added to its speed. The haste shrinks as it catches up. The division is
            // sound because distance is above 3 here.
            Walk(summon, place + offset / distance * StopDistance, distance - MaxDistanceFromOwner);
        } else if (std::abs(offset.x) < RoomBeside && !owner.Movable->IsMoving) {
            // Up to distance 3 a summon is left alone, unless it overlaps on the x axis an owner
            // who stands still.
            Walk(summon, SideOf(owner), 0);
        }
    }

    // Behind his back, where no foe is, if there is ground.
    glm::vec3 SideOf(const MovableUnitNode& owner) const {
        const auto* const view = nodesDB.TryQueryNode<UnitViewNode>(owner.ID);
        const bool looksLeft = view && view->View->UnitView->GetFacing() == Facing::Left;
        const glm::vec3 place = owner.Transform->Position(),
                        back(looksLeft ? StopDistance : -StopDistance, 0, 0);
        // Looking left, his back is at +1.5 on x. The search reaches 0.5 around that point, so the
        // place found keeps a distance of at least 1; failing that, the point before him is taken.
        return Navigation::Sample(place + back, StopDistance - RoomBeside).value_or(place - back);
    }

    static void Walk(const SummonableNode& summon, const glm::vec3& destination, float haste) {
        NavigationAgent& agent = *summon.Movable->NavAgent;
        agent.SetStopped(false);
        agent.speed = haste + summon.Summonable->DefaultMoveSpeed;
        agent.SetDestination(summon.Movable->Destination = destination);
    }

    void EndSkill(int64_t unitId) const {
        if (const auto* summon = nodesDB.TryQueryNode<SummonableNode>(unitId))
            summon->Summonable->IsSkillAction = false;
    }
};

ENGINE(SummonMoveEngine);

}

}
