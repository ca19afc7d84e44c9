#pragma once

#include "platform/scene/Singletons.h"
#include "world/views/skills/SkillState.h"

namespace Platform {
class Texture;
}

namespace World {

// Player: only when the camera follows the skill's unit.
ENUM(CameraShakeScope, (Everyone, 0), (Player, 1));
ENUM(CameraShakeType, (Sine, 0), (DecayedSine, 1));
ENUM(CameraShakeDirection, (Forward, 0), (Right, 1), (Up, 2), (Random, 3));

struct CameraShake {
    CameraShakeType shakeType{};
    CameraShakeDirection shakeDirection{};
    // A phase of 180 is a whole swing.
    float amplitude = 0, frequency = 0, duration = 0, phase = 0, decayCoefficient = 0;

    glm::vec3 OffsetAt(float time) const;
};

// Shakes run on it, so that they come to their end whatever becomes of their skill.
class CameraShakeManager : public SingletonComponent<CameraShakeManager> {
  public:
    static constexpr SingletonOptions Options{.Persistent = false, .CreateOnRequest = true};
};

class CameraShakeAction : public SkillStateAction, public CameraShake {
  public:
    CameraShakeScope scope{};
    FIELDS(scope, shakeType, shakeDirection, amplitude, frequency, duration, phase, decayCoefficient);

    void Play() override;
    bool IsPlaying() const override { return _shake.Running(); }
    float Duration() const override { return duration; }

  private:
    RoutineHandle _shake;
};

// Lets the skill's unit crumble away, and shows it again at the state's end. Nothing uses it yet.
class DissolveAction : public SkillStateAction {
  public:
    Asset<Texture> texture;
    Color color{1, 1, 1, 1};
    float duration = 1, scale = 1, cutoff = 0.125f;
    FIELDS(texture, color, duration, scale, cutoff);

    void Play() override;
    void Stop() override;
    bool IsPlaying() const override;

  private:
    double _endTime = 0;
    Ref<LegacyUnit> _dissolved;
};

// Lets the skill's unit flash and flinch.
class HitAction : public SkillStateAction {
  public:
    float duration = 0;
    Color hitColor{};
    bool shake = true;
    FIELDS(duration, hitColor, shake);

    void Play() override;
};

// Shows or hides a piece of the weapon in hand. Nothing uses it yet.
class WeaponAction : public SkillStateAction {
  public:
    int32_t weaponIndex = 0;
    bool show = false;
    FIELDS(weaponIndex, show);

    void Play() override;
};

}
