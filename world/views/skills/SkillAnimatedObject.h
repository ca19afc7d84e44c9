#pragma once

#include "data/sound/SoundManager.h"
#include "platform/scene/OptionalRef.h"
#include "world/views/ViewTypes.h"
#include "world/views/skeleton/Placement.h"

namespace Platform {
class ClipAnimation;
class ParticleSystem;
class Renderer;
}

namespace World {

class SkillState;

// Sticking hangs at the bone; Following is put there every frame, and does not turn with it.
ENUM(AttachesByType, (None, 0), (Sticking, 1), (Following, 2));
ENUM(SkillAnimatedObjectTarget, (None, -1), (Caster, 0), (Target, 1), (SceneObject, 2), (LeftWeapon, 3),
     (RightWeapon, 4));

// One effect of a skill's state: a copy of a template with clips, particles and sounds, hidden until it
// plays.
class SkillAnimatedObject {
  public:
    Asset<SceneObject> Template;
    bool ControlParticles = true, ControlAnimations = true, ControlAudioSources = true;
    // Short for sticking.
    bool Sticky = false;
    AttachesByType AttachesBy{};
    // Otherwise its state waits for its end.
    bool StopsWithState = false;
    bool PreserveScale = true;
    Data::AttachmentName AttachmentName{};
    SkillAnimatedObjectTarget Target = SkillAnimatedObjectTarget::Caster;
    // The rotation in degrees.
    glm::vec3 Offset{0}, Rotation{0}, Scale{1};
    FIELDS(Template, ControlParticles, ControlAnimations, ControlAudioSources, AS(Sticky, "__Sticky"),
           AttachesBy, StopsWithState, PreserveScale, AttachmentName, Offset, Target, Rotation, Scale);

    void Prepare(SkillState& state);
    // Without `showEffect` it is only heard.
    void Play(bool showEffect);
    void Stop();
    // Particles that loop always are.
    bool IsPlaying() const;
    bool IsFollowing() const { return AttachesBy == AttachesByType::Following && _anchor.Id(); }
    // Once a frame.
    void Follow();
    void DestroyInstance() { Destroy(_instance); }

  private:
    void MakeInstance();
    Component* FindAnchor(LegacyUnit& caster) const;
    void Place();

    SkillState* _state = nullptr;
    Ref<SceneObject> _instance;
    std::vector<Ref<ClipAnimation>> _animations;
    std::vector<Ref<ParticleSystem>> _particleSystems;
    std::vector<Ref<Renderer>> _renderers;
    std::vector<Ref<SoundSource>> _audioSources;
    std::vector<Tovanel::Sound::SoundSourceHandle> _sounds;
    // The unit or the piece of a weapon at which it is shown.
    Ref<Component> _anchor;
    glm::vec3 _casterScale{1};
};

// One sound of a skill's state.
class SkillAudioSource {
  public:
    // Read only for whether it loops.
    OptionalRef<SoundSource> AudioSource;
    bool StopsWithState = false;
    // At the caster, and not at the state.
    bool UseOwnerPosition = false;
    Asset<Tovanel::Sound::SoundEntry> SoundEntry;
    FIELDS(AudioSource, StopsWithState, UseOwnerPosition, SoundEntry);

    void Play(const SceneObject& target);
    void Stop();
    bool IsPlaying() const { return _sound.IsValid() && _sound.IsPlaying(); }
    bool Loops() const;

  private:
    Tovanel::Sound::SoundSourceHandle _sound;
};

}
