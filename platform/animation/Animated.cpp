/*
 * Lists the enabled components and, in the loop's Clips stage, calls Advance on them in order with
 * the game time passed.
 */
#include "platform/animation/Animated.h"

#include <vector>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

namespace {

// In the order in which they were switched on; null where one has left.
std::vector<Animated*> s_all;
bool s_gaps = false;

const Loop::Turn s_turn(Stage::Clips, &Animated::AdvanceAll);

}

void Animated::OnEnabled() {
    _slot = int32_t(s_all.size());
    s_all.push_back(this);
}

void Animated::OnDisabled() {
    // Only emptied, not erased, because AdvanceAll may be going through the list right now.
    s_all[size_t(_slot)] = nullptr;
    s_gaps = true;
}

void Animated::AdvanceAll() {
    if (std::exchange(s_gaps, false)) {
        std::erase(s_all, nullptr);
        // With the middle of three gone, the last moves from slot 2 to 1; an old slot would make
        // OnDisabled clear the wrong entry.
        for (size_t i = 0; i < s_all.size(); ++i) s_all[i]->_slot = int32_t(i);
    }
    const double seconds = Clock::GameDelta();
    // Taken beforehand: what is enabled during the turn waits for the next one.
    const size_t count = s_all.size();
    for (size_t i = 0; i < count; ++i) {
        Animated* const animated = s_all[i];
        if (!animated || animated->IsDying() || animated->Object().IsDying()) continue;
        try {
            animated->Advance(seconds);
        } catch (...) {
            Log::Exception(std::current_exception(), animated->Object().Path() + ", moving by itself");
        }
    }
}

}
