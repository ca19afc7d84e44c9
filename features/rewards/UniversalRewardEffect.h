#pragma once

#include <vector>

#include "network/records/Obtained.h"

// The orders of the two windows that reveal rewards outside a quest. Each closes by itself.
namespace Tovanel::UI {

// For the door {"window": "ui/rewards/UniversalRewardEffect", "in": "UniversalRewardEffectOrderTransition",
// "button": "Invisible"}. Only the first is shown.
struct UniversalRewardEffectOrder {
    std::vector<Types::ObtainedWeapon> ObtainedWeapons;
};
struct IUniversalRewardEffectOrderGet {
    virtual UniversalRewardEffectOrder GetUniversalRewardEffectOrder() = 0;
};

// co_await OpenWindow(UniversalRewardEffectsOrder::WindowKey, this, UniversalRewardEffectsOrder{grant});
struct UniversalRewardEffectsOrder {
    static constexpr const char* WindowKey = "UniversalRewardEffectsUI";
    Types::ObtainedItemSet ObtainedItemSet;
};
struct IUniversalRewardEffectsOrderGet {
    virtual UniversalRewardEffectsOrder GetUniversalRewardEffectsOrder() = 0;
};

}
