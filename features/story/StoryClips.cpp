/*
 * Puts the timeline of a story scene into effect: a clip sets something going at its start and
 * takes it back at its end, be it dialogue, a face, an effect, a sound, a camera shake or
 * particles. Clips that concern an actor find it through the ActorTrack above them. Dialogue and
 * animations go through NarrativeManager, which may be absent and is checked at each use.
 * OnTimelineStart has to fill in a dialogue's text and duration before its clip starts.
 */
#include "features/story/StoryClips.h"

#include <cmath>
#include <numbers>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "data/sound/SoundManager.h"
#include "features/story/NarrativeManager.h"
#include "features/story/Stage.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"

// What the timeline of a story scene is made of.
namespace Tovanel::UI {

std::string ReplaceVariables(std::string_view text) {
    std::string replaced;
    for (;;) {
        // In "Hi {name}!" open is 3 and close is 8, so "Hi name" is written and "!" is left for
        // the next round. With no "{", or with one that is not closed, close is npos and the rest
        // goes in unchanged.
        const size_t open = text.find('{'), close = text.find('}', open);
        if (close == text.npos) return replaced.append(text);
        replaced.append(text.substr(0, open)).append(text.substr(open + 1, close - open - 1));
        text.remove_prefix(close + 1);
    }
}

namespace {

// The lines, faces and effects below it are this actor's.
class ActorTrack final : public Component {
  public:
    OptionalRef<Actor> actor;
    FIELDS(actor);
};
COMPONENT(ActorTrack);

class ActorClip : public TimelineClip {
  protected:
    Actor* BoundActor() const {
        // Looked up at each call, through inactive parents too. Without a track or an actor the
        // result is null, and the callers leave the actor out.
        const ActorTrack* const track = Object().GetAbove<ActorTrack>(Inactive::Include);
        return track ? track->actor.Get() : nullptr;
    }
};

class DialoguePlayable final : public ActorClip {
  public:
    OptionalRef<TextBubble> textBubble;
    DialogueArgs args;
    FIELDS_AFTER(TimelineClip, textBubble, args);

    bool IsComplete() const override { return bool(textBubble); }

    void OnTimelineStart() override {
        textBubble->SetActive(false);
        const auto* const data = Data::MasterDataTable::Get();
        const auto* const row = data ? data->SkitTextTable->Find(args.TextId) : nullptr;
        // A text that is not found shows as its number: TextId 1203 gives "1203".
        args.Text = row ? ReplaceVariables(row->Text) : std::to_string(args.TextId);
        // The bubble types by the clip's length: 4 s at TextSpeed 2 are typed in 2 s.
        args.Duration = float(duration);
    }

    void OnClipStart(float) override {
        NarrativeManager* const manager = NarrativeManager::Get();
        if (!manager || !textBubble) return;
        // Setup goes first, so that the bubble does not appear with its last line.
        textBubble->Setup(args);
        textBubble->SetActive(true);
        if (Actor* speaker = Speaker()) manager->RegisterForDialogue(speaker);
        if (args.Pause) manager->Pause(textBubble->GetNarrative());
    }

    void OnClipEnd() override {
        NarrativeManager* const manager = NarrativeManager::Get();
        if (!manager) return;
        if (textBubble) textBubble->SetActive(false);
        if (Actor* speaker = Speaker()) manager->UnregisterForDialogue(*speaker);
    }

  private:
    // With DisableDucking no speaker is registered at the start, and the same test leaves out the
    // unregistering at the end.
    Actor* Speaker() const { return args.DisableDucking ? nullptr : BoundActor(); }
};
COMPONENT(DialoguePlayable);

class ActorFacePlayable final : public ActorClip {
  public:
    int32_t face = -1;
    FIELDS_AFTER(TimelineClip, face);

    void OnClipStart(float) override {
        if (Actor* actor = BoundActor()) actor->SetFace(face);
    }
    void OnClipEnd() override {
        // Goes back to defaultFace, not to the face worn before the clip.
        if (Actor* actor = BoundActor()) actor->ResetFace();
    }
};
COMPONENT(ActorFacePlayable);

class ActorEffectPlayable final : public ActorClip {
  public:
    std::string effectName;
    FIELDS_AFTER(TimelineClip, effectName);

    void OnClipStart(float) override { Show(true); }
    void OnClipEnd() override { Show(false); }

  private:
    void Show(bool isShown) {
        if (Actor* actor = BoundActor()) actor->SetEffectActive(effectName, isShown);
    }
};
COMPONENT(ActorEffectPlayable);

class AnimationPlayable final : public TimelineClip {
  public:
    OptionalRef<SceneObject> targetObject;
    AnimationArgs args;
    FIELDS_AFTER(TimelineClip, targetObject, args);

    void OnClipStart(float) override {
        if (!targetObject) return;
        if (args.ControlActivation) targetObject->SetActive(true);
        if (NarrativeManager* manager = NarrativeManager::Get())
            _animationHandle = manager->RegisterAnimation(*targetObject, args, float(duration));
    }
    void OnClipEnd() override {
        if (args.ControlActivation && targetObject) targetObject->SetActive(false);
        // Moving the handle out leaves the member empty, so a second end unregisters nothing.
        const auto handle = std::move(_animationHandle);
        if (handle && NarrativeManager::Get()) NarrativeManager::Get()->UnregisterAnimation(handle);
    }

  private:
    std::shared_ptr<NarrativeManager::Animation> _animationHandle;
};
COMPONENT(AnimationPlayable);

class AudioPlayable final : public TimelineClip {
  public:
    Asset<SoundClip> Clip;
    float Volume = 1;
    Sound::SoundCategory Category{};
    bool Loop = false;
    // Of the sound, in seconds.
    float FadeIn = 0, FadeOut = 0;
    FIELDS_AFTER(TimelineClip, Clip, Volume, Category, Loop, FadeIn, FadeOut);

    bool IsComplete() const override { return Clip && Volume != 0; }

    void OnClipStart(float) override {
        if (!Sound::SoundManager::Exists()) return;
        Sound::SoundArgs args;
        args.Category = Category;
        args.Volume = Volume;
        args.Clip = Clip;
        args.Loop = Loop;
        args.FadeInTime = FadeIn;
        args.FadeOutTime = FadeOut;
        _sound = Sound::SoundManager::Get(false)->PlayAudioClip(args);
    }
    void OnClipEnd() override {
        if (_sound.IsValid()) _sound.Stop(FadeOut);
    }
    // A clip destroyed while its sound plays stops it as well, with the same fade.
    void OnDestroyed() override { OnClipEnd(); }

  private:
    Sound::SoundSourceHandle _sound;
};
COMPONENT(AudioPlayable);

struct CameraShakeArgs {
    ENUM(CameraShakeType, (Default, 0), (Decayed, 1));
    ENUM(CameraShakeDirection, (Right, 0), (Up, 1), (Random, 2));

    CameraShakeType Type{};
    CameraShakeDirection Direction{};
    float Amplitude = 0;
    float Speed = 0;  // swings in the whole clip
    float Decay = 0;
    FIELDS(Type, Direction, Amplitude, Speed, Decay);
};

class CameraShakePlayable final : public TimelineClip {
  public:
    CameraShakeArgs args;
    FIELDS_AFTER(TimelineClip, args);

    void OnClipStart(float) override {
        _camera = NarrativeCamera::Get();
        if (_camera) _initialPosition = _camera->Object().LocalPosition();
    }
    void OnClipFrame(double time, float) override {
        using enum CameraShakeArgs::CameraShakeDirection;
        if (!_camera) return;
        // The sine makes Speed full swings in the clip: with Amplitude 10, Speed 2 and a duration
        // of 4, at 0.5 s it is sin(pi / 2) = 1 and the swing is 10. A Decay of 1 brings that down
        // to 10 * exp(-0.5), about 6.07.
        double swing = args.Amplitude * std::sin(args.Speed * 2 * std::numbers::pi * time / duration);
        if (args.Type == CameraShakeArgs::CameraShakeType::Decayed) swing *= std::exp(-args.Decay * time);
        // Random draws the axis anew on each frame.
        const bool isUp = args.Direction == Up || (args.Direction == Random && Random::Range(0, 2));
        // Measured from the position stored at the start, so the swings do not add up.
        _camera->Object().SetLocalPosition(_initialPosition + glm::vec3(!isUp, isUp, 0) * float(swing));
    }
    void OnClipEnd() override {
        // The reference is emptied here, so that OnDestroyed after a finished clip does not put
        // the camera back to an old place.
        if (_camera) std::exchange(_camera, {})->Object().SetLocalPosition(_initialPosition);
    }
    // The camera outlives the stage.
    void OnDestroyed() override { OnClipEnd(); }

  private:
    Ref<NarrativeCamera> _camera;
    glm::vec3 _initialPosition{0};
};
COMPONENT(CameraShakePlayable);

class OnomatopoeiaBehaviour final : public TimelineClip {
  public:
    OptionalRef<Onomatopoeia> onomatopoeia;
    glm::vec3 Position{0};
    Color color{1, 1, 1, 1};
    FIELDS_AFTER(TimelineClip, onomatopoeia, Position, color);

    void OnClipStart(float) override {
        if (!onomatopoeia) return;
        // Place and colour come before it is shown, so that it does not appear with old ones.
        onomatopoeia->SetPosition(Position);
        onomatopoeia->SetColor(color);
        onomatopoeia->SetActive(true);
    }
    void OnClipEnd() override {
        if (onomatopoeia) onomatopoeia->SetActive(false);
    }
};
COMPONENT(OnomatopoeiaBehaviour);

// The particles run by themselves, but after a jump they are brought to the clip's time.
class ParticleSystemBehaviour final : public TimelineClip {
  public:
    OptionalRef<ParticleSystem> particleSystem;
    FIELDS_AFTER(TimelineClip, particleSystem);

    void OnClipStart(float) override {
        // Counted from -1, a first frame at 0 or later is a jump and gets simulated.
        _lastTime = -1;
        if (!particleSystem) return;
        particleSystem->Object().SetActive(true);
        particleSystem->Play();
    }
    void OnClipFrame(double time, float) override {
        if (!particleSystem || !particleSystem->Object().IsActiveInHierarchy()) return;
        // Steps of up to 0.2 s are left to the particles' own running; a greater one, forwards or
        // backwards, is a jump.
        if (std::abs(std::exchange(_lastTime, time) - time) <= LargeTimeDelta) return;
        const bool isLate = time >= MaxSimulationTime;
        // At 1 s the two calls get 0.9 and 0.1, which add up to the clip's time, and only the
        // first has true as its second argument.
        if (isLate) particleSystem->Simulate(time - MaxSimulationTime, true);
        particleSystem->Simulate(std::min(time, MaxSimulationTime), !isLate, true);
        particleSystem->Play();
    }
    void OnClipEnd() override {
        if (!particleSystem) return;
        particleSystem->Stop();
        particleSystem->Object().SetActive(false);
    }
    // A timeline that ends within the clip switches the particles off too.
    void OnTimelineEnd() override { OnClipEnd(); }

  private:
    static constexpr double MaxSimulationTime = 0.1, LargeTimeDelta = 0.2;
    double _lastTime = -1;
};
COMPONENT(ParticleSystemBehaviour);

}

}
