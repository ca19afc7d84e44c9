#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Battle.h"
#include "platform/core/Enum.h"

namespace World {

// One hit, and how its target stands after it.
struct SkillHitResult {
    std::vector<Types::GmclSkillEffectInfo> HitEffects;
    int64_t HitIndex = 0;
    int64_t UnitHp = 0;
    int64_t UnitMaxHp = 0;
    int32_t UnitMp = 0;
};

// What a skill did to one unit.
struct SkillResult {
    std::vector<SkillHitResult> HitResult;  // empty for a unit that was only enchanted
    std::vector<Types::GmclSkillEnchantEffectInfo> EnchantEffects;
    int64_t TargetUnitId = 0;
};

// How the caster stands after the skill.
struct CasterSkillResult {
    int64_t Hp = 0;
    int64_t MaxHp = 0;
    int32_t Mp = 0;
};

// A charge, its cancelling or an action, waiting for its caster's turn.
struct SkillExecuteTaskInfo {
    ENUM(SkillExecuteTaskKind, (Charge, 0), (CancelCharge, 1), (Action, 2));

    int64_t CasterUnitId = 0;
    int64_t SkillEndTime = 0;
    Types::SkillInvoker Invoker{};
    int32_t InvokerMasterId = 0;
    int64_t MainTargetUnitId = 0;
    int32_t MasterSkillId = 0;
    std::vector<int64_t> ReserveHitTargetIds;
    int64_t SkillId = 0;
    int32_t SkillLevel = 0;
    World::CasterSkillResult CasterSkillResult;
    std::vector<SkillResult> SkillResults;
    int32_t SkillVisualKitId = 0;
    SkillExecuteTaskKind TaskKind{};
};

// A hit that waits on its target until the blow is seen to land.
struct ReserveSkillHitEffect {
    int64_t CasterUnitId = 0;
    std::vector<Types::GmclSkillEffectInfo> HitEffects;
    std::vector<Types::GmclSkillEnchantEffectInfo> EnchantEffects;
    int64_t HitIndex = 0;
    int64_t UnitId = 0;
    int64_t SkillEndTime = 0;
};

enum class SkillHitResultFlags : int32_t {
    None = 0,
    HpIncrease = 2,
    MpIncrease = 4,
    HpDecrease = 8,
    MpDecrease = 16,
    PerformHitEffect = 32,
};

constexpr SkillHitResultFlags operator|(SkillHitResultFlags a, SkillHitResultFlags b) {
    return SkillHitResultFlags(int32_t(a) | int32_t(b));
}
constexpr SkillHitResultFlags& operator|=(SkillHitResultFlags& a, SkillHitResultFlags b) { return a = a | b; }

// Any of the bits.
constexpr bool HasSkillHitResultFlag(SkillHitResultFlags flags, SkillHitResultFlags flag) {
    return int32_t(flags) & int32_t(flag);
}

struct ReserveSkillHitResultPerformance {
    int64_t CasterUnitId = 0;
    World::SkillHitResultFlags SkillHitResultFlags{};
    int64_t UnitId = 0;
};

}
