/*
 * Splits a parameter's bar among its three sources, in order, within the current limit.
 */
#include "features/menus/gauges/CharacterParameterGaugeModel.h"

#include <algorithm>

namespace Tovanel::UI {

int64_t GaugeParameter::Total() const { return std::min(CollectionBonus + Job + Weapon, CurrentLimit); }

std::array<float, 3> GaugeParameter::SharesAt(float value) const {
    const float shown = std::min(value, float(CurrentLimit));
    if (CollectionBonus + Job + Weapon < 1 || shown <= 0) return {};
    std::array shares{float(CollectionBonus), float(Job), float(Weapon)};
    float rest = 1;
    // At 100, sources of 50, 30 and 40 under a limit of 100 give parts of 0.5, 0.3 and 0.2, then
    // scaled by RatioOf.
    for (float& share : shares) {
        const float part = std::min(rest, share / shown);
        rest -= part;
        share = part * RatioOf(value);
    }
    return shares;
}

}
