/*
 * Holds back a routine until the player's fingers, or a list, have come to rest. Only new presses
 * prolong HandsRest; a finger that stays down does not.
 */
#include "ui/framework/overlays/HandsRest.h"

#include <algorithm>

#include "platform/core/Waits.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/touch/Pointers.h"
#include "platform/window/Input.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Tovanel::UI {

using namespace Platform;

constexpr double LongestUnrest = 4;

Routine<> HandsRest(double seconds) {
    const double latest = Clock::RealTime() + LongestUnrest;
    double end = Clock::RealTime() + seconds;
    const Subscription touches = Input::OnPointers.Add([&](std::span<const PointerRecord> records) {
        if (std::ranges::count(records, PointerRecord::Kind::Press, &PointerRecord::What))
            end = Clock::RealTime() + seconds;
    });
    // With 0.5 seconds, a press at 0.3 moves the end to 0.8. Presses that keep coming are cut off
    // at 4.
    co_await Until([&] { return Clock::RealTime() >= std::min(end, latest); });
}

Routine<> BlockUntilHandsRest(double seconds) {
    const TouchBlock block;
    co_await HandsRest(seconds);
}

Routine<> ListRests(Ref<ScrollView> list) {
    co_await Until([&] { return !Pointers::AnyDown() && list->Velocity() == glm::vec2(0); });
}

}
