#pragma once

#include <optional>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Enum.h"
#include "platform/core/Ref.h"

namespace World {

class LegacyUnit;

ENUM(SkillHitEffectType, (Enemy, 0), (Ally, 1));

// Whom one cast is aimed at.
struct SkillTargetInfo {
    struct TargetInfo {
        int64_t UnitId = 0;
        // Its view, if it has one.
        Platform::Ref<LegacyUnit> Unit;
        World::SkillHitEffectType SkillHitEffectType{};
        bool ShowHitEffect = true;
    };

    std::optional<TargetInfo> MainTarget;
    std::vector<TargetInfo> SubTargets;

    bool HasMainTarget() const { return MainTarget.has_value(); }
    bool HasSubTargets() const { return !SubTargets.empty(); }
    bool HasTargets() const { return HasMainTarget() || HasSubTargets(); }
};

// The two moments that the battle waits for: a target is hit, and the cast is over.
using SkillImpactStartedHandler = Platform::Delegate<void(const SkillTargetInfo::TargetInfo&)>;
using SkillActionFinishedHandler = Platform::Delegate<void(const std::shared_ptr<SkillTargetInfo>&)>;

}
