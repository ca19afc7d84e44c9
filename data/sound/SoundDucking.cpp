/*
 * Keeps one state for each pair of trigger and lowered category, and works out one factor per
 * category from them. Start and Stop only turn the levels around; Advance moves them, drops
 * finished states and sets the factors anew.
 */
#include "data/sound/SoundDucking.h"

#include <algorithm>

namespace Tovanel::Sound {

bool SoundDucking::Start(const Ref<Component>& trigger, SoundCategory triggerCategory,
                         const std::vector<SoundDuckedCategoryDef>& ducked) {
    if (!trigger) return false;
    for (const SoundDuckedCategoryDef& def : ducked) {
        // A pair that is already known goes down from where it stands, say from 0.6 while it was
        // being restored. A new one begins at 1, the level of a fresh Ramp.
        auto state = std::ranges::find_if(_states, [&](const State& known) {
            return known.Trigger == trigger && known.What.DuckedCategory == def.DuckedCategory;
        });
        if (state == _states.end()) {
            state =
                _states.insert(state, {.Trigger = trigger, .TriggerCategory = triggerCategory, .What = def});
        }
        state->IsRestoring = false;
        state->Level.Start(state->Level.Level(), state->What.DuckedVolume, state->What.AttackTime);
    }
    return !ducked.empty();
}

// The states stay until Advance has brought them back to 1, so nothing jumps.
void SoundDucking::Stop(const Ref<Component>& trigger) {
    for (State& state : _states) {
        if (state.Trigger == trigger) state.Restore();
    }
}

void SoundDucking::State::Restore() {
    IsRestoring = true;
    Level.Start(Level.Level(), 1, What.ReleaseTime);
}

void SoundDucking::Advance(float seconds, const std::function<bool(SoundCategory)>& isAudible) {
    _factors = PerCategory<float>(1);
    std::erase_if(_states, [&](State& state) {
        // Without the check of IsRestoring, the way back would begin anew in every frame and never
        // end.
        if (!state.Trigger && !state.IsRestoring) state.Restore();
        if (state.Level.Advance(seconds) && state.IsRestoring) return true;
        // What can't be heard lowers nothing while its level still moves.
        const bool counts = !state.Level.IsRunning() || state.TriggerCategory == SoundCategory::None ||
                            isAudible(state.TriggerCategory);
        if (counts && state.What.DuckedCategory != SoundCategory::None) {
            float& factor = _factors[state.What.DuckedCategory];
            // Music lowered to 0.5 by one trigger and to 0.2 by another gets 0.2.
            factor = std::min(factor, state.Level.Level());
        }
        return false;
    });
}

}
