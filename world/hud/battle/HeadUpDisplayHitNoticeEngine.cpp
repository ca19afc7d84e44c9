/*
 * When a fatal skill that does not heal starts to charge, this puts a notice on the head-up
 * display of whoever is threatened, as seen from the local player. Step sorts out the two cases,
 * the player as caster and the player as target, and EnemyOf drops units of the same side. Show
 * then finds the docker of the threatened unit, picks a side and borrows a widget from
 * _activeNodes under that unit's ID. The widget goes back when its showing ends or when the docker
 * is removed.
 */
#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/UnitDisplay.h"
#include "platform/ui/Rectangle.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/hud/battle/BattleMarks.h"
#include "world/hud/overhead/DockedWidget.h"

namespace World {

namespace {

// While a fatal skill charges, marks the enemies that the player's will hit, or the player whom an enemy's
// will.
class HeadUpDisplayHitNoticeEngine : public Engine,
                                     public Follows<HeadUpDisplayDockerNode>,
                                     public Steps<ChargeSkillInfo> {
  public:
    using Engine::Engine;

    // Runs for every docker that goes, so the ID may well have no notice at the time.
    void RemoveNode(HeadUpDisplayDockerNode& node) override { _activeNodes.Return(node.ID); }
    void OnLowMemory() override { _factory.Clear(); }

    void Step(ChargeSkillInfo& charge, int condition) override {
        const auto* const skill = Data::Master().SkillTable->Find(charge.MasterSkillId);
        if (condition != SkillExecuteCondition::ChargeSkillStart || !skill ||
            skill->Type != decltype(skill->Type)::Fatal || skill->Category == Types::SkillCategory::Healing)
            return;
        const auto* const player = nodesDB.TryQueryNode<TouchableUnitNode>(PlayerId());
        if (!player) return;
        // The player as caster can raise several notices, one per hostile target. As a target the
        // player gets a single one, even when named both as TargetUnitId and among the
        // HitTargetIds.
        if (charge.UnitId == player->ID) {
            for (const int64_t targetId : charge.HitTargetIds) {
                if (const auto* const target = EnemyOf(*player, targetId))
                    Show(HitNoticeKind::Creature, *target, *player);
            }
        } else if (charge.TargetUnitId == player->ID || std::ranges::count(charge.HitTargetIds, player->ID)) {
            if (const auto* const caster = EnemyOf(*player, charge.UnitId))
                Show(HitNoticeKind::Player, *player, *caster);
        }
    }

  private:
    // Gives null for a unit that is not there, has no group ID or shares the player's group. With
    // the player in group 5, a unit in group 7 passes, while one in group 5 does not.
    const TouchableUnitNode* EnemyOf(const TouchableUnitNode& player, int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<TouchableUnitNode>(unitId);
        return unit && unit->Group->GroupId && unit->Group->GroupId != player.Group->GroupId ? unit : nullptr;
    }

    void Show(HitNoticeKind kind, const TouchableUnitNode& target, const TouchableUnitNode& caster) {
        const auto* const docker = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(target.ID);
        if (!docker || !docker->Visible->IsVisible) return;
        const auto* const style =
            Data::Master().HeadUpDisplayStyleTable->Find(docker->HUDDocker->HeadUpDisplayStyleId);
        if (!style) return;
        // Compares world x: a target at 2 and a caster at 5 give the left side, and equal values
        // give the right.
        const bool isLeft = target.Transform->Position().x < caster.Transform->Position().x;
        SceneObject& root = *docker->HUDDocker->HitNoticeRoot;
        // The root is moved only while no notice is up for this target, so that a second charge
        // does not shift one that is already showing.
        if (Rectangle* const area = root.Get<Rectangle>(); area && !_activeNodes.Shows(target.ID))
            area->SetAnchoredPosition(isLeft ? style->HitNotice.LeftSidePosition
                                             : style->HitNotice.RightSidePosition);
        auto* const notice = _activeNodes.Take(target.ID, root);
        if (!notice) return;
        // Set before Show, so that the way back is in place by the time the showing can end.
        notice->OnShowFinished = _activeNodes.ReturnerOf(target.ID);
        notice->Show(kind, isLeft);
    }

    HeadUpDisplayHitNoticeFactory& _factory = Get<HeadUpDisplayHitNoticeFactory>();
    // Built from _factory, which therefore has to stay declared above it.
    DockedWidgets<HeadUpDisplayHitNoticeView, HeadUpDisplayHitNoticeFactory> _activeNodes{_factory};
};
ENGINE(HeadUpDisplayHitNoticeEngine);

}

}
