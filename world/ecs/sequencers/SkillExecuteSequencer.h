/*
 * Follows a unit's skill through weapon, food and unit variants, from charge and start to hits and
 * finish. Starting an action hands over two callbacks, through which the presentation reports its
 * impact and its end. Separate records then tell the others that an action has started or
 * finished. SkillTargetInfo is shared between the start and finish records by pointer, while the
 * other records name units by id.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "network/records/Battle.h"
#include "world/ecs/components/BattleValues.h"
#include "world/ecs/components/SkillResult.h"
#include "world/ecs/core/Sequencer.h"
#include "world/views/skills/SkillTargetInfo.h"

namespace World {

struct SkillExecuteCondition {
    // Tens group related conditions and do not give their order: SkillActionFinished is 60, though
    // StartSkillAction is 81. Keep the values distinct, since one sequencer carries them all.
    enum Value {
        ApplyBattleStatus = 0,
        ChangeWeapon = 10,
        ChargeCanceled = 20,
        ChargeSkillStart = 30,
        CombatTextInvoke = 40,
        HitEffectInvoked = 50,
        SkillActionFinished = 60,
        StartExecuteFoodSkill = 70,
        StartExecuteUnitSkill = 71,
        StartExecuteWeaponSkill = 72,
        StartFoodSkillAction = 80,
        StartSkillAction = 81,
        FoodSkillActionStarted = 82,
        SkillActionStarted = 83,
        StartSkillResultPerformance = 90,
    };
};

struct ChargeSkillInfo {
    int64_t ChargeEndTime = 0;
    // Several units may be hit, so this list stands beside the single TargetUnitId.
    std::vector<int64_t> HitTargetIds;
    int32_t MasterSkillId = 0;
    // Absent when no weapon is named, so test it before use.
    std::optional<int32_t> MasterWeaponId;
    int64_t SkillId = 0;
    int32_t SkillVisualKitId = 0;
    int64_t TargetUnitId = 0;
    int64_t UnitId = 0;
};

struct CancelChargeSkillInfo {
    int64_t UnitId = 0;
};

struct StartExecuteWeaponSkillInfo {
    int32_t MasterSkillId = 0;
    int32_t MasterWeaponId = 0;
    int64_t SkillId = 0;
    int32_t SkillLevel = 0;
    int64_t UnitId = 0;
};

struct StartExecuteFoodSkillInfo {
    int32_t MasterFoodId = 0;
    int32_t MasterSkillId = 0;
    int64_t UnitId = 0;
};

struct StartExecuteUnitSkillInfo {
    int32_t MasterSkillId = 0;
    int64_t UnitId = 0;
};

// The view calls the two callbacks as its presentation comes to them.
struct StartSkillActionInfo {
    int32_t MasterSkillId = 0;
    std::optional<int32_t> MasterWeaponId;
    int64_t SkillId = 0;
    int32_t SkillLevel = 0;
    int64_t SkillActionEndTime = 0;
    int32_t SkillVisualKitId = 0;
    // The type needs its World:: prefix, because the member has the same name and would otherwise
    // change what that name means inside the struct.
    std::shared_ptr<World::SkillTargetInfo> SkillTargetInfo;
    SkillActionFinishedHandler SkillActionFinishedCallback;
    SkillImpactStartedHandler SkillImpactStartedCallback;
    int64_t UnitId = 0;
};

struct StartFoodSkillActionInfo {
    // Food actions carry an emotion's visual kit here, where the general action has a skill's.
    int32_t EmotionVisualKitId = 0;
    int32_t MasterFoodId = 0;
    int32_t MasterSkillId = 0;
    std::shared_ptr<World::SkillTargetInfo> SkillTargetInfo;
    SkillActionFinishedHandler SkillActionFinishedCallback;
    SkillImpactStartedHandler SkillImpactStartedCallback;
    int64_t UnitId = 0;
};

struct SkillActionStartedInfo {
    int32_t MasterSkillId = 0;
    std::optional<int32_t> MasterWeaponId;
    int64_t SkillId = 0;
    int32_t SkillLevel = 0;
    int64_t UnitId = 0;
};

struct FoodSkillActionStartedInfo {
    int32_t MasterFoodId = 0;
    int32_t MasterSkillId = 0;
    int64_t UnitId = 0;
};

struct SkillHitEffectInvokeInfo {
    int64_t CasterUnitId = 0;
    // Tells apart the hits of one skill on the same target.
    int64_t HitIndex = 0;
    int64_t TargetUnitId = 0;
    int64_t SkillEndTime = 0;
};

struct SkillActionFinishedInfo {
    // One record serves the end of food and weapon skills alike, so either id may be absent; a
    // skill with neither leaves both empty.
    std::optional<int32_t> MasterFoodId;
    int32_t MasterSkillId = 0;
    std::optional<int32_t> MasterWeaponId;
    int64_t SkillId = 0;
    int64_t SkillEndTime = 0;
    std::shared_ptr<World::SkillTargetInfo> SkillTargetInfo;
    int64_t UnitId = 0;
};

struct SkillHitEffectInfo {
    // Plain effects and enchantment effects are kept in two lists, and either may be empty.
    std::vector<Types::GmclSkillEffectInfo> HitEffects;
    std::vector<Types::GmclSkillEnchantEffectInfo> EnchantEffects;
    int64_t UnitId = 0;
};

// One cast of any unit, from its charge to the end of its action.
// It also carries BattleStatusUpdateInfo and ReserveSkillHitResultPerformance.
class SkillExecuteSequencer final : public Sequencer {
    void Setup() override;
};

}
