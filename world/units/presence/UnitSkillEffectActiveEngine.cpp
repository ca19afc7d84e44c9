/*
 * Sets the ShowEffect flag on the views of other units by the skirmish the player is in. _others
 * holds the ids of units that had a view when their combat status came, and skirmish events then
 * turn the flag on or off for them. The rule is applied from both sides: to all tracked units in
 * combat when the player joins, and to a single unit when that one joins.
 */
#include <set>

#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// While the player fights where only so many may join, the effects of other fights are hidden.
class UnitSkillEffectActiveEngine : public Engine,
                                    public Follows<BattleStatusCombatNode>,
                                    public Steps<UnitDisappearedInfo, SkirmishEventInfo> {
  public:
    using Engine::Engine;

    void AddNode(BattleStatusCombatNode& node) override {
        // The view is looked for just once, when the status node comes; a unit without one at that
        // moment is not tracked.
        if (node.ID != PlayerId() && nodesDB.TryQueryNode<UnitViewNode>(node.ID)) _others.insert(node.ID);
    }
    void RemoveNode(BattleStatusCombatNode& node) override { _others.erase(node.ID); }
    void Step(UnitDisappearedInfo& unit, int) override { _others.erase(unit.UnitId); }

    void Step(SkirmishEventInfo& event, int condition) override {
        const bool joins = condition == SkirmishCondition::Join || condition == SkirmishCondition::Change;
        if (event.UnitId != PlayerId()) {
            if (joins) OnUnitJoinSkirmish(event.UnitId, event.CurrentSkirmishId);
        } else if (joins) {
            OnPlayerJoinSkirmish(event.CurrentSkirmishId);
        } else if (condition == SkirmishCondition::Leave) {
            // Out of a skirmish there is no limit left to respect, so every tracked unit is shown
            // again.
            for (const int64_t unitId : _others) ShowEffect(unitId, true);
        }
    }

  private:
    const SkirmishNode* PlayerSkirmish() const {
        const auto* const player = nodesDB.TryQueryNode<BattleStatusCombatNode>(PlayerId());
        return player ? nodesDB.TryQueryNode<SkirmishNode>(player->Combat->SkirmishId) : nullptr;
    }

    void OnPlayerJoinSkirmish(int64_t skirmishId) const {
        const SkirmishNode* const own = PlayerSkirmish();
        if (!own) return;
        for (const int64_t unitId : _others) {
            // Not tested for null, since RemoveNode takes the id out of _others along with the
            // status node.
            const ICombatStatusComponent& combat =
                *nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId)->Combat;
            // Units out of combat keep their flag. With a member limit and the player joining 7, a
            // unit in 7 is shown and one in 9 hidden; without a limit both are shown.
            if (combat.IsInCombat)
                ShowEffect(unitId, !own->Skirmish->HasMemberLimit() || combat.SkirmishId == skirmishId);
        }
    }

    void OnUnitJoinSkirmish(int64_t unitId, int64_t skirmishId) const {
        const SkirmishNode* const own = PlayerSkirmish();
        if (_others.contains(unitId))
            ShowEffect(unitId, !own || !own->Skirmish->HasMemberLimit() || own->ID == skirmishId);
    }

    void ShowEffect(int64_t unitId, bool show) const {
        if (const auto* unit = nodesDB.TryQueryNode<UnitViewNode>(unitId))
            unit->View->UnitView->ShowEffect = show;
    }

    std::set<int64_t> _others;
};

ENGINE(UnitSkillEffectActiveEngine);

}

}
