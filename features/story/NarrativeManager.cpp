/*
 * Keeps at most one story scene active and works out each frame which of its actors are lit,
 * dimmed or hidden. An actor that asks for ducking gets a state in a list, and the first state of
 * each kind decides for all registered actors. Brightness states are faded by an animation that
 * writes into them, while hiding works without a fade. Apart from that, it moves and colours
 * targets through its own small animations, updated here until they are through or unregistered.
 */
#include "features/story/NarrativeManager.h"

#include <algorithm>

#include "features/story/Stage.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(NarrativeManager);

namespace {

constexpr float DimmedBrightness = 0.3f;
constexpr double DimmingSeconds = 0.1;

// Or is gone.
template <class T>
bool Is(const Ref<T>& ref, const T& other) {
    // Matching the dead ones too lets each removal sweep them out along with the one that is
    // meant.
    return !ref || ref.Get() == &other;
}

}

void NarrativeManager::OnCreated() {
    if (s_instance) return Log::Warning("Multiple NarrativeManager instances");
    s_instance = this;
}

void NarrativeManager::OnUpdate() {
    // The state of a destroyed actor would go on ruling and keep the others dark or hidden.
    _duckingStates.remove_if([](const DuckingState& state) { return !state.Actor; });
    ApplyDucking();
    // Runs backwards, so that a removal can't make it pass over one that is still to be updated.
    for (int i = _animations.Count() - 1; i >= 0; --i)
        if (!_animations[i]->Update(float(Clock::GameDelta()))) _animations.RemoveAt(i);
}

bool NarrativeManager::Play(Narrative& narrative) {
    // Also refuses the active scene itself when it is played a second time.
    if (_activeNarrative) return false;
    _activeTextBubbles.clear();
    _activeNarrative = &narrative;
    narrative.Play();
    return true;
}

void NarrativeManager::Stop(Narrative& narrative) {
    // Keeps Narrative::Stop from warning about a scene that isn't running.
    if (!narrative.IsPlaying() && !narrative.IsPaused()) return;
    narrative.Stop();

    // Serves both lists, as the entries of each have an Actor. One whose actor is gone doesn't
    // count.
    const auto belongs = [&](const auto& entry) {
        return entry.Actor && entry.Actor->GetNarrative() == &narrative;
    };
    // A state kills its fade when it is destroyed, so nothing dims the actors again after they are
    // lit below.
    _duckingStates.remove_if(belongs);
    // Has to come before the extensions are erased: afterwards ApplyDucking no longer reaches
    // these actors, and they would stay dark.
    for (const ActorExtension& extension : _actorExtensions)
        if (belongs(extension)) extension.Actor->SetBrightness(1);
    std::erase_if(_actorExtensions, belongs);
    if (_activeNarrative.Get() != &narrative) return;
    _activeNarrative = nullptr;
    _activeTextBubbles.clear();
}

void NarrativeManager::Pause(Narrative* narrative) {
    if (IsPlaying(narrative)) narrative->Pause();
}

void NarrativeManager::Resume(Narrative& narrative) {
    if (!narrative.IsPaused()) return;
    SkipText();
    narrative.Resume();
}

bool NarrativeManager::IsTyping() const {
    return std::ranges::any_of(_activeTextBubbles,
                               [](const Ref<TextBubble>& bubble) { return bubble && bubble->IsTyping(); });
}

void NarrativeManager::SkipText() {
    for (const Ref<TextBubble>& bubble : _activeTextBubbles)
        if (bubble) bubble->SkipAnimation = true;
}

void NarrativeManager::RegisterTextBubble(TextBubble& bubble) {
    // A bubble registered twice is thus listed once, at the end.
    UnregisterTextBubble(bubble);
    _activeTextBubbles.emplace_back(&bubble);
}

void NarrativeManager::UnregisterTextBubble(TextBubble& bubble) {
    std::erase_if(_activeTextBubbles, [&](const Ref<TextBubble>& listed) { return Is(listed, bubble); });
}

void NarrativeManager::RegisterActorExtension(Actor& actor) {
    if (!FindExtension(actor)) _actorExtensions.push_back({&actor});
}

void NarrativeManager::UnregisterActorExtension(Actor& actor) {
    std::erase_if(_actorExtensions, [&](const ActorExtension& listed) { return Is(listed.Actor, actor); });
}

// The pointer leads into a vector, so use it before anything is registered or unregistered.
NarrativeManager::ActorExtension* NarrativeManager::FindExtension(const Actor& actor) {
    for (ActorExtension& extension : _actorExtensions)
        if (extension.Actor.Get() == &actor) return &extension;
    return nullptr;
}

// Without an actor, the one that rules.
NarrativeManager::DuckingState* NarrativeManager::FindState(DuckingKind kind, const Actor* actor) {
    // New states go to the end, so the oldest is found first. If A speaks and then B, A stays lit
    // and B is dimmed until A's state is removed.
    for (DuckingState& state : _duckingStates)
        if (state.Kind == kind && (!actor || state.Actor.Get() == actor)) return &state;
    return nullptr;
}

void NarrativeManager::RegisterForDialogue(Actor* actor) {
    if (!actor) return Log::Error("NarrativeManager.RegisterForDialogue() - actor is null");
    const ActorExtension* const extension = FindExtension(*actor);
    if (extension && !(extension->DuckingKinds & Brightness)) RegisterForDucking(Brightness, *actor);
}

void NarrativeManager::RegisterForDucking(DuckingKind kind, Actor& actor) {
    if (ActorExtension* extension = FindExtension(actor)) extension->DuckingKinds |= kind;
    // After unregistering, a brightness state lives on until its fade ends. An actor that speaks
    // again in that time gets the same state back, and Dim kills the fade whose end would have
    // removed it.
    DuckingState* state = FindState(kind, &actor);
    if (!state) state = &_duckingStates.emplace_back(kind, &actor);
    if (kind == Brightness) Dim(*state).Ease(Ease::InOutSine);
}

bool NarrativeManager::UnregisterForDucking(DuckingKind kind, Actor& actor) {
    ActorExtension* const extension = FindExtension(actor);
    if (!extension || !(extension->DuckingKinds & kind)) return false;
    // The bit goes at once, even where the state stays for its last fade, so a second call returns
    // false.
    extension->DuckingKinds &= ~kind;
    DuckingState* const state = FindState(kind, &actor);
    if (!state) return false;
    // Finds the state by its address, which holds because a list doesn't move its entries when
    // others come or go.
    const auto remove = [this, state] {
        _duckingStates.remove_if([&](const DuckingState& listed) { return &listed == state; });
    };
    // The others stay dark for a moment, so that they don't flash up between two speakers.
    if (kind == Brightness) {
        // A state already at 0.3 runs from 0.3 to 0.3, which is simply a wait of 0.1 seconds. A
        // next speaker's state, starting at 1, can darken in that time and then take over.
        Dim(*state).Ease(Ease::Linear).OnComplete(WhileAlive(*this, remove));
    } else {
        remove();
    }
    return true;
}

ValueAnimation<float> NarrativeManager::Dim(DuckingState& state) {
    state.Running.Kill();
    // Both lambdas hold the state by reference. They rely on its staying in place in the list and
    // on its destructor, which kills the animation.
    const auto set = [this, &state](float brightness) {
        state.Brightness = brightness;
        ApplyDucking();
    };
    auto dimming = Animate([&state] { return state.Brightness; }, set, DimmedBrightness, DimmingSeconds);
    state.Running = dimming.Target(this);
    return dimming;
}

// Sets each actor anew from the ruling states, so nothing has to be undone: with no state left,
// all are at 1 and active. With A's state at 0.65, A gets 1 and the others 0.65.
void NarrativeManager::ApplyDucking() {
    const DuckingState* const dimming = FindState(Brightness);
    const DuckingState* const hiding = FindState(Visibility);
    // Showing an actor may wake another below it.
    for (size_t i = 0; i < _actorExtensions.size(); ++i) {
        // Copied out of the entry, as SetActive below may add to the vector and move its entries.
        Actor* const actor = _actorExtensions[i].Actor.Get();
        if (!actor) continue;
        actor->SetBrightness(dimming && dimming->Actor.Get() != actor ? dimming->Brightness : 1);
        actor->SetActive(!hiding || hiding->Actor.Get() == actor);
    }
}

std::shared_ptr<NarrativeManager::Animation> NarrativeManager::RegisterAnimation(SceneObject& target,
                                                                                 AnimationArgs args,
                                                                                 float duration) {
    const auto animation = std::make_shared<Animation>(target, std::move(args), duration);
    _animations.Add(animation);
    // Gives the target its first colour now instead of at the next update.
    animation->Update(0);
    return animation;
}

void NarrativeManager::UnregisterAnimation(const std::shared_ptr<Animation>& animation) {
    // The caller's pointer may be to one that has run through and left the list; its position
    // still has to be put back.
    animation->Dispose();
    _animations.Remove(animation);
}

NarrativeManager::Animation::Animation(SceneObject& target, AnimationArgs args, float duration)
    : _targetObject(&target),
      _args(std::move(args)),
      _duration(duration),
      _startPosition(target.LocalPosition()) {
    // Gathered once, so whatever is put below the target later isn't coloured.
    for (SpriteRenderer* renderer : target.GetAllBelow<SpriteRenderer>())
        _spriteRenderers.emplace_back(renderer);
    for (Graphic* graphic : target.GetAllBelow<Graphic>()) _graphics.emplace_back(graphic);
}

bool NarrativeManager::Animation::Update(float seconds) {
    if (!_targetObject) return false;
    // The part stays within 1: after 0.6 seconds of 0.5 it is 1, not 1.2. A duration of 0 gives 1
    // at once, without a division.
    _elapsedTime += seconds;
    // A long frame would throw the target beyond its goal.
    const float part = _elapsedTime < _duration ? _elapsedTime / _duration : 1;
    if (int(_args.Mask) & int(AnimationFlags::Color)) {
        const Color color = _args.Color.At(part);
        for (const Ref<SpriteRenderer>& renderer : _spriteRenderers)
            if (renderer) renderer->color = color;
        for (const Ref<Graphic>& graphic : _graphics)
            if (graphic) graphic->SetColor(color);
    }
    // Measured from the start and not from the last frame, so an offset of 10 at part 0.5 gives
    // exactly start plus 5.
    if (int(_args.Mask) & int(AnimationFlags::Position))
        _targetObject->SetLocalPosition(_startPosition + _args.Offset * part);
    return part < 1;
}

void NarrativeManager::Animation::Dispose() {
    if (!_targetObject) return;
    // The clip may end a frame before the movement does.
    Update(_duration);
    // Comes after the last update, which would otherwise move the target away again.
    if (_args.RestorePosition) _targetObject->SetLocalPosition(_startPosition);
}

}
