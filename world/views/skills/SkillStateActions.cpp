/*
 * Implements what a skill state can do beside its effects: shake the camera, dissolve a unit, make
 * it react to a hit, or switch a weapon part. The unit comes from the skill of the state on the
 * same object, and none is touched when there is none. Actions that last say so through IsPlaying,
 * which keeps their state from finishing.
 */
#include "world/views/skills/SkillStateActions.h"

#include <numbers>

#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skills/Skill.h"

namespace World {

COMPONENT(CameraShakeAction);
COMPONENT(DissolveAction);
COMPONENT(HitAction);
COMPONENT(WeaponAction);

namespace {

Routine<> ShakeCamera(Ref<ThirdPersonCamera> camera, CameraShake shake) {
    // Brings the camera back to no offset when the routine ends, whether its time is up or it is
    // stopped.
    const GiveBack calm([&] {
        if (camera) camera->SetShakeOffset({});
    });
    for (auto time = float(Clock::GameDelta()); camera && time <= shake.duration;
         time += float(Clock::GameDelta())) {
        camera->SetShakeOffset(shake.OffsetAt(time));
        co_await NextFrame();
    }
}

}

glm::vec3 CameraShake::OffsetAt(float time) const {
    constexpr glm::vec3 directions[] = {{0, 0, 1}, {1, 0, 0}, {0, 1, 0}};
    // Random is drawn anew at each call, so the axis can change from frame to frame.
    const int32_t direction =
        shakeDirection == CameraShakeDirection::Random ? Random::Range(0, 3) : int32_t(shakeDirection);
    // The sum counts whole swings. With frequency 2, phase 0 and time 0.125 it is 0.25, where the
    // sine is 1 and the offset reaches the full amplitude.
    const float swing = std::sin(2 * std::numbers::pi_v<float> * (phase / 180 + frequency * time));
    const float decay = shakeType == CameraShakeType::DecayedSine ? std::exp(-decayCoefficient * time) : 1;
    return directions[std::clamp(direction, 0, 2)] * (amplitude * swing * decay);
}

void CameraShakeAction::Play() {
    ThirdPersonCamera* const camera = Find<ThirdPersonCamera>();
    if (!camera) return;
    if (scope == CameraShakeScope::Player && (!Source() || Source() != camera->TargetUnit())) return;
    _shake.Stop();
    // ShakeCamera gets a copy of the CameraShake values, so it does not read this action while it
    // runs.
    if (auto* manager = CameraShakeManager::Get(true)) _shake = manager->Start(ShakeCamera(camera, *this));
}

void DissolveAction::Play() {
    // Set before the unit is looked for, so the state waits for the duration even without one.
    _endTime = Clock::GameTime() + duration;
    _dissolved = Source();
    if (!_dissolved) return;
    _dissolved->SetupDissolve({texture.Shared(), scale, color, cutoff, 1 / duration});
    _dissolved->EnableDissolve();
}

void DissolveAction::Stop() {
    // Emptied as it is read, so a second Stop does nothing, nor does one without a Play before it.
    if (const Ref<LegacyUnit> unit = std::exchange(_dissolved, {})) unit->DisableDissolve();
}

bool DissolveAction::IsPlaying() const { return Clock::GameTime() < _endTime; }

void HitAction::Play() {
    if (Source()) Source()->OnHitAction(duration, hitColor, shake, GetSkill()->GetFacing());
}

void WeaponAction::Play() {
    if (LegacyWeapon* weapon = Source() ? Source()->CurrentWeapon() : nullptr)
        weapon->SetComponentVisible(weaponIndex, show);
}

}
