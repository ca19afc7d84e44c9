#pragma once

#include "platform/scene/Calls.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class ParticleSystem;
}

namespace World {

// What clips pass to FireEvent. Those that end in 00, but the first and ReleaseMissile, begin a range of a
// hundred: what is added to them says which piece, face, effect or sound is meant.
ENUM(EventName, (DrawWeaponEvent, 1000), (SheatheWeaponEvent, 1001), (ResetFace, 1002), (ShowWeapon, 1100),
     (HideWeapon, 1200), (FaceExpression, 1300), (FaceAnimation, 1400), (ReleaseMissile, 10000),
     (LeftFootStep, 10001), (RightFootStep, 10002), (FootStep, 10003), (PlayEffect, 10100),
     (StopEffect, 10200), (PlayWeaponSound, 10300), (PlaySound, 10400), (PlayEmoteSounds, 10500));

class IAnimationEventReceiver {
  public:
    virtual void OnAnimationEvent(EventName eventName) = 0;

  protected:
    ~IAnimationEventReceiver() = default;
};

// Takes the events of a model's clips: hands them to its unit, and plays its particle systems.
class AnimationEventHandler : public Component {
  public:
    // The clips' events can name the first 32 of them.
    std::vector<Ref<ParticleSystem>> targets;
    FIELDS(targets);

    void SetEventReceiver(IAnimationEventReceiver* receiver) { _eventReceiver = receiver; }

    void FireEvent(EventName eventName);
    void PlayParticle(int32_t index);
    void StopParticle(int32_t index);
    CALLS(FireEvent, PlayParticle, StopParticle);

    // Those that were played and not stopped.
    void ReplayActiveParticleSystems();
    ParticleSystem* TryGetParticleSystem(int32_t index) const;

  private:
    uint32_t _activeMask = 0;
    Ref<IAnimationEventReceiver> _eventReceiver;
};

// Takes the events of a weapon's or an accessory's clips.
class ParticlePlayer : public AnimationEventHandler {};

}
