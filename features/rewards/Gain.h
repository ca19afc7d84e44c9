#pragma once

#include <optional>
#include <string>

#include "features/rewards/RewardItem.h"

namespace Tovanel::UI {

// What a record of any kind says has changed. What its kind lacks is 0.
struct Gain {
    static Gain Of(const RewardItem::Record& record);

    // A job's is Job, and a relic's Accessory.
    Types::ItemCategory Category{};
    int32_t MasterId = -1;
    bool IsFirst = false;
    // Before is 0 for what is new.
    int32_t BeforeLevel = 0, AfterLevel = 0;
    int64_t BeforeExperiencePoint = 0, AfterExperiencePoint = 0;
    // None for what is not counted.
    std::optional<int64_t> Amount = {};
    int64_t LostAmount = 0;

    int32_t BeforeOrAfterLevel() const { return IsFirst ? AfterLevel : BeforeLevel; }
    bool HasGrown() const {
        return AfterLevel != BeforeLevel || AfterExperiencePoint != BeforeExperiencePoint;
    }
};

}
