/*
 * Swaps the weapon model in a character's hand while a skill is charged and carried out. A charge
 * step with a weapon id records that id as the wanted one, then takes the weapon from the rack or
 * has it built asynchronously. Cancelling the charge or finishing the action puts the main weapon
 * back. The recorded CurrentMasterWeaponId ties these paths together, since a build that ends late
 * is shown only if its id is still the wanted one.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/equipment/WeaponRack.h"

namespace World {

namespace {

// Puts the weapon of a skill into a character's hand, and its main weapon back afterwards.
class WeaponViewBuildEngine : public Engine,
                              public Steps<ChargeSkillInfo, CancelChargeSkillInfo, SkillActionFinishedInfo> {
  public:
    using Engine::Engine;

    void Step(ChargeSkillInfo& info, int condition) override {
        if (condition != SkillExecuteCondition::ChangeWeapon || !info.MasterWeaponId) return;
        auto* const node = nodesDB.TryQueryNode<CharacterViewNode>(info.UnitId);
        if (!node)
            return Log::Warning(Format("this unit<{0}> doesn't contain CharacterViewNode", info.UnitId));
        if (HasActiveModel(*node)) SetCurrentWeapon(*node, *info.MasterWeaponId);
    }

    void Step(CancelChargeSkillInfo& info, int) override { RestoreMainWeapon(info.UnitId); }

    void Step(SkillActionFinishedInfo& info, int condition) override {
        if (condition == SkillExecuteCondition::SkillActionFinished && info.MasterWeaponId)
            RestoreMainWeapon(info.UnitId);
    }

  private:
    static bool HasActiveModel(const CharacterViewNode& node) {
        return node.View->CharacterView && node.View->CharacterView->IsActiveModel();
    }

    static void ReportFailure(int32_t id) { Log::Error(Format("Failed to build weapon Id<{0}>", id)); }

    static void SetCurrentWeapon(CharacterViewNode& node, int32_t id) {
        // The id is recorded before the weapon exists, so a second request for the same weapon
        // stops here and starts no second build.
        if (std::exchange(node.View->CurrentMasterWeaponId, id) == id) return;
        WeaponRack* const rack = WeaponRack::Get(true);
        if (LegacyWeapon* weapon = rack ? rack->PickUp(id) : nullptr)
            return node.View->CharacterView->SetCurrentWeapon(weapon);

        const auto* const row = Data::Master().WeaponTable->Find(id);
        if (!row) return ReportFailure(id);
        // The callback holds a Ref, as the unit may be gone by the time the build ends.
        AsyncBuilder::BuildWeaponAsync(row->DisplayInfoId)
            .CompletedT(
                [node = Ref(node), id](AsyncBuilder::WeaponHandle built) { OnWeaponBuilt(node, id, built); });
    }

    static void OnWeaponBuilt(const Ref<CharacterViewNode>& node, int32_t id,
                              AsyncBuilder::WeaponHandle built) {
        LegacyWeapon* const weapon = built.AwaitedResult().Get();
        if (!weapon) ReportFailure(id);
        // Say weapon 7 is being built when the skill is cancelled and main weapon 3 comes back:
        // the recorded id is then 3, so the finished weapon 7 is released and not shown.
        if (weapon && node && HasActiveModel(*node) && node->View->CurrentMasterWeaponId == id) {
            weapon->ID = id;
            node->View->CharacterView->SetCurrentWeapon(weapon);
        } else if (built.IsValid()) {
            built.Release();
        }
    }

    void RestoreMainWeapon(int64_t unitId) {
        const auto* const node = nodesDB.TryQueryNode<CharacterViewNode>(unitId);
        if (!node) return;
        LegacyCharacter* const view = node->View->CharacterView.Get();
        if (!view || !view->IsValid())
            return Log::Warning(Format("this unit<{0}> doesn't contain View", unitId));
        if (!view->MainWeapon()) return;
        // Recording the main weapon's id is what marks a build still running for the skill's
        // weapon as outdated.
        node->View->CurrentMasterWeaponId = view->MainWeapon()->ID;
        view->SetCurrentWeapon(nullptr);
    }
};

ENGINE(WeaponViewBuildEngine);

}

}
