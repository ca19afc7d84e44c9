#include "features/equipment/WeaponGrowth.h"

#include <algorithm>

namespace World {

std::vector<PredictConsumeExperienceResult> PredictGrowth(
    const std::vector<Data::ItemGrowthParameter>& levels, int32_t level, int64_t experience,
    int64_t experiencePerPiece, int64_t pieces) {
    const auto requiredAt = [&](int64_t at) {
        return levels[size_t(std::clamp<int64_t>(at, 1, std::ssize(levels)) - 1)].RequiredExperiencePoint;
    };
    const int32_t maxLevel = levels.back().Level;
    if (pieces > 0 && level >= maxLevel) return {};

    PredictConsumeExperienceResult now{0, level, experience, requiredAt(level), level == maxLevel};
    // A material that gives nothing would fill the list with as many entries as the server cares to name.
    if (pieces <= 0 || experiencePerPiece <= 0) return {now};

    std::vector<PredictConsumeExperienceResult> results;
    while (true) {
        if (!now.IsMaxLevel && now.Experience >= now.RequiredExperience) {
            now.IsMaxLevel = ++now.Level >= maxLevel;
            now.Experience = now.IsMaxLevel ? 0 : now.Experience - now.RequiredExperience;
            if (!now.IsMaxLevel) now.RequiredExperience = requiredAt(now.Level);
        }
        results.push_back(now);
        // One that needs no piece for its last level takes one all the same, or it would never get there.
        if (now.ConsumedAmount >= pieces || (now.IsMaxLevel && now.ConsumedAmount > 0)) return results;
        ++now.ConsumedAmount;
        if (!now.IsMaxLevel) now.Experience += experiencePerPiece;
    }
}

}
