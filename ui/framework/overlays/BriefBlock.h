#pragma once

#include "platform/core/Waits.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Tovanel::UI {

// For pages that stand in the field: touches wait for what a page loads, but a silent server must not take
// the field from the player.
//     co_await BlockBriefly(_loading.Start(*this, Load()));
template <class Wait>
Platform::Routine<> BlockBriefly(Wait loading) {
    constexpr double longestSeconds = 1;
    const TouchBlock block;
    const double until = Platform::Clock::RealTime() + longestSeconds;
    co_await Platform::Until([&] { return loading.Ready() || Platform::Clock::RealTime() >= until; });
}

}
