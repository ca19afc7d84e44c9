/*
 * Shows and sounds an effect of a skill's state through a copy of its template, which is reused
 * from one play to the next. Prepare must come first, as it sets the state and makes the copy.
 * Play then looks for an anchor, places the copy and starts its parts, and Follow places it anew
 * until the anchor is lost. Stop puts the copy back below the state's object in the template's
 * pose, ready for the next Play. A second, simpler type plays a sound entry at a position.
 */
#include "world/views/skills/SkillAnimatedObject.h"

#include "platform/animation/ClipAnimation.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/Renderer.h"
#include "platform/scene/Rotation.h"
#include "platform/scene/Template.h"
#include "platform/sound/SoundSource.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skills/Skill.h"
#include "world/views/skills/SkillState.h"

namespace World {

using Tovanel::Sound::SoundManager;

void SkillAnimatedObject::Prepare(SkillState& state) {
    if (AttachesBy == AttachesByType::None && Sticky) AttachesBy = AttachesByType::Sticking;
    _state = &state;
    if (Template) return MakeInstance();
    Log::Error(Format("{0}: could not instantiate {1}", state.Object().Name(), Template.Address()));
}

void SkillAnimatedObject::MakeInstance() {
    // Inactive, so that it stays hidden until Play; the searches below have to include inactive
    // objects for that reason.
    _instance = Instantiate(*Template, &_state->Object(), {}, Begin::Inactive);
    _animations = RefsOf(_instance->GetAllBelow<ClipAnimation>(Inactive::Include));
    _particleSystems = RefsOf(_instance->GetAllBelow<ParticleSystem>(Inactive::Include));
    _audioSources = RefsOf(_instance->GetAllBelow<SoundSource>(Inactive::Include));
    _renderers = RefsOf(_instance->GetAllBelow<Renderer>(Inactive::Include));
    // Play switches the listed renderers on, so one that the template has disabled must not be in
    // the list.
    std::erase_if(_renderers, [](const Ref<Renderer>& renderer) { return !renderer->IsEnabled(); });
    // What is not controlled is left out of the lists: Play and Stop do not address it, and
    // IsPlaying does not wait for it.
    if (!ControlAnimations) _animations.clear();
    if (!ControlParticles) _particleSystems.clear();
    if (!ControlAudioSources) _audioSources.clear();
}

void SkillAnimatedObject::Play(bool showEffect) {
    if (!Template) return;
    // It has gone with the unit to which it stuck.
    if (!_instance || _instance->IsDying()) MakeInstance();

    // With these two targets no anchor is sought, and the copy keeps its place below the state's
    // object.
    if (Target != SkillAnimatedObjectTarget::None && Target != SkillAnimatedObjectTarget::SceneObject) {
        if (LegacyUnit* const caster = _state->GetSkill() ? _state->GetSkill()->Source() : nullptr) {
            _anchor = FindAnchor(*caster);
            // Kept for Place, which needs the caster's scale when the anchor is a weapon.
            _casterScale = caster->Scale();
            Place();
        } else {
            Log::Error(_state->Object().Name() + ": missing caster");
        }
    }

    // Set before the copy becomes active, so that a hidden effect does not flash up.
    for (const Ref<Renderer>& renderer : _renderers) renderer->SetEnabled(showEffect);
    for (const Ref<ParticleSystem>& system : _particleSystems) system->SetEnabled(showEffect);
    _instance->SetActive(true);
    for (const Ref<ClipAnimation>& animation : _animations) {
        if (!showEffect) {
            animation->Stop();
        } else if (animation->Play()) {
            // Not the last pose of the time before.
            animation->Advance(0);
        }
    }
    for (const Ref<ParticleSystem>& system : _particleSystems) {
        if (showEffect) {
            system->Object().SetActive(true);
            system->Play();
        }
    }
    if (SoundManager* const manager = _audioSources.empty() ? nullptr : SoundManager::Get(false)) {
        for (const Ref<SoundSource>& source : _audioSources)
            _sounds.push_back(manager->PlayAudioSource(source.Get(), 0));
    }
}

Component* SkillAnimatedObject::FindAnchor(LegacyUnit& caster) const {
    const std::string& name = _state->Object().Name();
    switch (Target) {
        case SkillAnimatedObjectTarget::Caster:
            return &caster;
        case SkillAnimatedObjectTarget::Target: {
            const SkillTargetInfo* const targets = caster.SkillTargetInfo.get();
            if (targets && targets->MainTarget && targets->MainTarget->Unit)
                return targets->MainTarget->Unit.Get();
            Log::Error(name + ": missing target");
            return nullptr;
        }
        case SkillAnimatedObjectTarget::LeftWeapon:
        case SkillAnimatedObjectTarget::RightWeapon: {
            if (!caster.IsCharacter()) {
                Log::Warning(name + ": caster is not a character instance");
                return nullptr;
            }
            const auto& piece =
                Target == SkillAnimatedObjectTarget::LeftWeapon ? caster.LeftWeapon : caster.RightWeapon;
            // A missing weapon leaves the anchor null; Place then moves nothing, and the effect
            // plays where it is.
            if (!piece) Log::Warning(name + ": missing weapon.");
            return piece.Get();
        }
        default:
            Log::Error(Format("{0}: unsupported target {1}.", name, Target));
            return nullptr;
    }
}

void SkillAnimatedObject::Place() {
    const bool sticks = AttachesBy == AttachesByType::Sticking;
    Placement placement{Offset, FromEuler(Rotation), Scale};
    if (auto* const unit = dynamic_cast<LegacyUnit*>(_anchor.Get())) {
        if (!sticks) return unit->MoveTo(*_instance, AttachmentName, placement);
        // A sticking copy takes the unit's scale, while one that is merely moved to the unit keeps
        // the authored Scale. At a weapon both take the caster's scale.
        placement.Scale = unit->Scale();
        unit->AttachTo(*_instance, AttachmentName, placement, PreserveScale);
    } else if (auto* const piece = dynamic_cast<LegacyWeaponComponent*>(_anchor.Get())) {
        placement.Scale = _casterScale;
        if (!sticks) return piece->GetAttachmentHelper().MoveTo(*_instance, AttachmentName, placement);
        piece->GetAttachmentHelper().AttachTo(*_instance, AttachmentName, placement, PreserveScale);
    }
}

void SkillAnimatedObject::Follow() {
    if (_anchor && _instance) return Place();
    // Once the anchor has gone the effect ends, instead of staying at its last place.
    Stop();
}

void SkillAnimatedObject::Stop() {
    _anchor = nullptr;
    for (Tovanel::Sound::SoundSourceHandle& sound : _sounds) {
        if (sound.IsValid()) sound.Stop(0);
    }
    _sounds.clear();
    if (!_instance || _instance->IsDying()) return;
    _instance->SetActive(false);
    // A sticking copy may hang below the unit. Taken back, it no longer goes when the unit does
    // and can be played again.
    if (_instance->Parent() != &_state->Object()) _instance->SetParent(&_state->Object(), Keep::Local);
    _instance->SetLocalPosition(Template->LocalPosition());
    _instance->SetLocalRotation(Template->LocalRotation());
    _instance->SetLocalScale(Template->LocalScale());
}

bool SkillAnimatedObject::IsPlaying() const {
    // Sounds do not count. After a Play without showEffect the listed clips are stopped and the
    // listed particles disabled, so the effect does not hold up a state that waits for its end.
    if (!_instance || !_instance->IsActive()) return false;
    const auto moves = [](const Ref<ClipAnimation>& animation) {
        return animation && animation->IsPlaying();
    };
    const auto emits = [](const Ref<ParticleSystem>& system) {
        return system && system->IsEnabled() && (system->IsPlaying() || system->Loops());
    };
    return std::ranges::any_of(_animations, moves) || std::ranges::any_of(_particleSystems, emits);
}

void SkillAudioSource::Play(const SceneObject& target) {
    SoundManager* const manager = SoundManager::Get(false);
    // The position is read once, at the start; the sound is not moved along with the target
    // afterwards.
    if (manager && SoundEntry) _sound = manager->PlaySoundEntry(*SoundEntry, target.WorldPosition());
}

void SkillAudioSource::Stop() {
    if (_sound.IsValid()) _sound.Stop(0);
}

bool SkillAudioSource::Loops() const {
    return (AudioSource && AudioSource->Loop) || (SoundEntry && SoundEntry->Loop);
}

}
