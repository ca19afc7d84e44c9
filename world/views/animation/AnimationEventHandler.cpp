/*
 * Passes named clip events to a receiver, if one is set, and lets particle events start or stop an
 * entry of the targets. A bit mask remembers the started indices for a later replay.
 */
#include "world/views/animation/AnimationEventHandler.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(AnimationEventHandler);
COMPONENT(ParticlePlayer);

namespace {

constexpr int32_t MostTargets = 32;

}

void AnimationEventHandler::FireEvent(EventName eventName) {
    if (_eventReceiver) _eventReceiver->OnAnimationEvent(eventName);
}

ParticleSystem* AnimationEventHandler::TryGetParticleSystem(int32_t index) const {
    // The mask has 32 bits, and shifting by 32 or more would be undefined, so larger indices are
    // refused here before anyone shifts.
    const bool isKnown = index >= 0 && index < MostTargets && index < std::ssize(targets);
    return isKnown ? targets[size_t(index)].Get() : nullptr;
}

void AnimationEventHandler::PlayParticle(int32_t index) {
    if (ParticleSystem* const system = TryGetParticleSystem(index)) {
        // The bit stays set until StopParticle, even if the system runs out by itself.
        _activeMask |= 1u << index;
        system->Play();
    }
}

void AnimationEventHandler::StopParticle(int32_t index) {
    if (ParticleSystem* const system = TryGetParticleSystem(index)) {
        _activeMask &= ~(1u << index);
        system->Stop();
    }
}

void AnimationEventHandler::ReplayActiveParticleSystems() {
    for (int32_t index = 0; index < MostTargets; ++index) {
        if (_activeMask & 1u << index) PlayParticle(index);
    }
}

}
