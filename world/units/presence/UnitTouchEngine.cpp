/*
 * Sizes the tap colliders of units and decides which units accept a touch. Appear events bring the
 * group ids, and the collider sizes of creatures and harvest points; AllowTouch then compares a
 * unit's group with the player's. Its answer also depends on being in a town, so it is worked out
 * again for units with a group when a teleport completes. Death switches touch off, and revival
 * asks AllowTouch again.
 */
#include "data/masterdata/Harvesting.h"
#include "platform/physics/Collider.h"
#include "world/area/AreaQueries.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/units/presence/CreatureRows.h"

namespace World {

namespace {

constexpr glm::vec3 DefaultHarvestColliderSize{3, 1.5f, 3};

// Says where a finger hits a unit, and whether: friends, the dead and everybody in a town can't be tapped.
class UnitTouchEngine : public Engine,
                        public Steps<PlayerAppearInfo, CharacterAppearInfo, CreatureAppearInfo,
                                     HarvestAppearInfo, TeleportInformation, UnitDeadInfo, UnitReviveInfo> {
  public:
    using Engine::Engine;

    void Step(PlayerAppearInfo& info, int) override {
        // Only the group is stored. Units that appeared before it was known are judged again once
        // a teleport completes.
        if (const auto* player = Unit(PlayerId())) player->Group->GroupId = info.UnitGroupId;
    }

    void Step(CharacterAppearInfo& info, int) override {
        if (const auto* unit = Unit(info.UnitId)) Join(*unit, info.UnitGroupId);
    }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const unit = Unit(info.UnitId);
        const auto size = unit ? FindCreatureSize(info.MasterCreatureId) : std::nullopt;
        // Both the size and the visual must be found, or the unit keeps its collider and group as
        // they were.
        if (!size || !FindCreatureVisual(info.CreatureVisualKitId)) return;
        SetUnitTouchableColliderSize(*unit, *size);
        Join(*unit, info.UnitGroupId);
    }

    void Step(HarvestAppearInfo& info, int) override {
        const auto* const unit = Unit(info.UnitId);
        if (!unit) return;
        const auto& tables = Data::Master();
        const auto* const row = tables.CollectObjectTable->Find(info.MasterHarvestId);
        const auto* const look = row ? tables.CollectObjectDefTable->Find(row->VisualKitId) : nullptr;
        SetUnitTouchableColliderSize(*unit, look ? look->Size : DefaultHarvestColliderSize);
    }

    void Step(TeleportInformation&, int step) override {
        if (step != TeleportStep::TeleportCompleted || !Unit(PlayerId())) return;
        for (const TouchableUnitNode& unit : nodesDB.QueryNodes<TouchableUnitNode>()) {
            // For group 0 the answer depends on neither the player nor the town, so it needs no
            // second look.
            if (unit.Group->GroupId) AllowTouch(unit);
        }
    }

    void Step(UnitDeadInfo& info, int) override {
        if (const auto* unit = Unit(info.UnitId)) unit->Touchable->SetTouchable(false);
    }

    void Step(UnitReviveInfo& info, int) override {
        if (const auto* unit = Unit(info.UnitId)) AllowTouch(*unit);
    }

  private:
    const TouchableUnitNode* Unit(int64_t unitId) const {
        return nodesDB.TryQueryNode<TouchableUnitNode>(unitId);
    }

    static void SetUnitTouchableColliderSize(const TouchableUnitNode& unit, const glm::vec3& size) {
        unit.Touchable->Collider->SetSize(size);
        // The centre is raised by half the height, so the box stands on the unit's origin: a
        // height of 1.5 puts it at 0.75.
        unit.Touchable->Collider->SetCenter({0, size.y / 2, 0});
    }

    void Join(const TouchableUnitNode& unit, int64_t groupId) const {
        unit.Group->GroupId = groupId;
        AllowTouch(unit);
    }

    void AllowTouch(const TouchableUnitNode& unit) const {
        const auto* const player = Unit(PlayerId());
        const bool isEnemy =
            player && player->Group->GroupId && player->Group->GroupId != unit.Group->GroupId;
        // Group 0 can be touched even in a town. With the player in group 1, a unit of group 2 can
        // be touched outside towns and one of group 1 cannot, which covers the player too. While
        // the player's group is missing or 0, no unit with a group can.
        unit.Touchable->SetTouchable(!unit.Group->GroupId || (isEnemy && !IsInTown(nodesDB)));
    }
};

ENGINE(UnitTouchEngine);

}

}
