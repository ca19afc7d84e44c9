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
    if (experiencePerPiece <= 0) return {now};

    // Without a piece nothing happens, even to a weapon that holds more than its level asks for.
    std::vector results{now};
    while (now.ConsumedAmount < pieces && !now.IsMaxLevel) {
        ++now.ConsumedAmount;
        now.Experience += experiencePerPiece;
        if (now.Experience >= now.RequiredExperience) {
            now.IsMaxLevel = ++now.Level >= maxLevel;
            now.Experience = now.IsMaxLevel ? 0 : now.Experience - now.RequiredExperience;
            if (!now.IsMaxLevel) now.RequiredExperience = requiredAt(now.Level);
        }
        results.push_back(now);
    }
    return results;
}

}
