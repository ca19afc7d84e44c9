#pragma once

#include <glm/vec3.hpp>
#include <list>
#include <memory>

#include "features/story/Narrative.h"
#include "foundation/collections/FastCollection.h"
#include "platform/core/Fields.h"
#include "platform/motion/Animation.h"

namespace Platform {
class Graphic;
class SpriteRenderer;
}

namespace Tovanel::UI {

class Actor;
class TextBubble;

ENUM(AnimationFlags, (None, 0), (Color, 1), (Position, 2), (ColorAndPosition, 3));

struct AnimationArgs {
    // The target is shown only during the clip.
    bool ControlActivation = false;
    AnimationFlags Mask = AnimationFlags::None;
    bool RestorePosition = false;
    glm::vec3 Offset{0};
    Gradient Color;
    FIELDS(ControlActivation, Mask, RestorePosition, Offset, Color);
};

// Admits one story scene at a time, dims all who are not speaking, and moves things while the scene waits for
// a tap.
class NarrativeManager final : public Component {
  public:
    enum DuckingKind { Brightness = 1, Visibility = 2 };

    // The colour and place of a target over time.
    class Animation {
      public:
        Animation(SceneObject& target, AnimationArgs args, float duration);
        // False once it is through.
        bool Update(float seconds);
        void Dispose();

      private:
        Ref<SceneObject> _targetObject;
        AnimationArgs _args;
        float _duration, _elapsedTime = 0;
        std::vector<Ref<SpriteRenderer>> _spriteRenderers;
        std::vector<Ref<Graphic>> _graphics;
        glm::vec3 _startPosition;
    };

    static NarrativeManager* Get() { return s_instance.Get(); }

    // False while another scene is active.
    bool Play(Narrative& narrative);
    void Stop(Narrative& narrative);
    void Pause(Narrative* narrative);
    void Pause() { Pause(_activeNarrative.Get()); }
    // Goes on, and completes what is being typed.
    void Resume(Narrative& narrative);
    bool IsTyping() const;
    void SkipText();
    static bool IsPlaying(const Narrative* narrative) { return narrative && narrative->IsPlaying(); }
    static bool IsPaused(const Narrative* narrative) { return narrative && narrative->IsPaused(); }
    bool IsPlaying() const { return IsPlaying(_activeNarrative.Get()); }
    bool IsPaused() const { return IsPaused(_activeNarrative.Get()); }

    void RegisterTextBubble(TextBubble& bubble);
    void UnregisterTextBubble(TextBubble& bubble);
    void RegisterActorExtension(Actor& actor);
    void UnregisterActorExtension(Actor& actor);

    // Of several speakers the first stays lit.
    void RegisterForDialogue(Actor* actor);
    bool UnregisterForDialogue(Actor& actor) { return UnregisterForDucking(Brightness, actor); }
    void RegisterForDucking(DuckingKind kind, Actor& actor);
    bool UnregisterForDucking(DuckingKind kind, Actor& actor);

    std::shared_ptr<Animation> RegisterAnimation(SceneObject& target, AnimationArgs args, float duration);
    void UnregisterAnimation(const std::shared_ptr<Animation>& animation);

    void OnCreated() override;
    void OnUpdate() override;

  private:
    struct ActorExtension {
        Ref<UI::Actor> Actor;
        int DuckingKinds = 0;
    };
    // Everybody but its actor is dimmed, or hidden.
    struct DuckingState {
        DuckingKind Kind;
        Ref<UI::Actor> Actor;
        float Brightness = 1;
        Platform::Animation Running = {};

        ~DuckingState() { Running.Kill(); }
    };

    ActorExtension* FindExtension(const Actor& actor);
    DuckingState* FindState(DuckingKind kind, const Actor* actor = nullptr);
    ValueAnimation<float> Dim(DuckingState& state);
    void ApplyDucking();

    static inline Ref<NarrativeManager> s_instance;

    std::vector<ActorExtension> _actorExtensions;
    // Each is written to by its animation, and so stays in its place.
    std::list<DuckingState> _duckingStates;
    std::vector<Ref<TextBubble>> _activeTextBubbles;
    Foundation::FastCollection<std::shared_ptr<Animation>> _animations;
    Ref<Narrative> _activeNarrative;
};

}
