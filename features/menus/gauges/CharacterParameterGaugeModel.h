#pragma once

#include <array>
#include <cstdint>

namespace Tovanel::UI {

// One combat parameter: where it comes from, and what caps it.
struct GaugeParameter {
    int64_t CollectionBonus = 0, Job = 0, Weapon = 0;
    // Now; at the job's highest level; in the whole game, which is the full width of the bar.
    int64_t CurrentLimit = 0, JobLimit = 0, SystemLimit = 0;

    int64_t Total() const;
    // The parts of the full width that the three sources take while this value is shown. The last are cut
    // first.
    std::array<float, 3> SharesAt(float value) const;
    float RatioOf(float value) const { return SystemLimit == 0 ? 0 : value / float(SystemLimit); }
};

// In the order of the gauges.
struct CharacterParameter {
    GaugeParameter HP, Attack, MagicAttack, Critical, DamageLimit, HealLimit;
};

}
