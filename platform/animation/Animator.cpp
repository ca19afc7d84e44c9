/*
 * Runs the layers of an animator graph, each with a current state and the run of that state's
 * clip. Parameters and layers are reached through GetWalk, which begins the graph when it is first
 * needed. A frame follows the transitions, advances and shows the clips, notes which have ended,
 * tells the behaviours and calls the clips' events last. Hooks may end the walk midway, so Advance
 * works on its own shared pointer to it.
 */
#include "platform/animation/Animator.h"

#include <algorithm>

#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(Animator);

const std::shared_ptr<Animator::Walk>& Animator::GetWalk() const {
    // A walk belongs to one graph. Once the asset holds another, the old runs are stopped and a
    // new walk begins; without a graph both sides are null and the empty walk is kept.
    if (!_walk || _walk->Graph != graph.Shared()) {
        const_cast<Animator*>(this)->End();
        _walk = Begin();
    }
    return _walk;
}

std::shared_ptr<Animator::Walk> Animator::Begin() const {
    auto walk = std::make_shared<Walk>();
    walk->Graph = graph.Shared();
    if (!walk->Graph) return walk;
    // Same order as the graph's Parameters: triggers first, all at 0, then the authored values.
    // One trigger and a value of 2 give {0, 2}.
    walk->Parameters.resize(walk->Graph->triggers.size());
    for (const AnimatorGraph::Value& value : walk->Graph->values) walk->Parameters.push_back(value.value);
    for (const AnimatorGraph::Layer& layer : walk->Graph->layers) {
        // Now() needs at least one state. The layers behind a skipped one move up, so an index
        // counts only layers with states.
        if (layer.states.empty()) continue;
        // Of points into the graph, which the walk's own shared pointer keeps alive.
        walk->Layers.push_back({.Of = &layer, .Weight = layer.weight});
        Enter(walk->Layers.back(), 0, 0);
    }
    return walk;
}

void Animator::End() {
    if (!_walk) return;
    for (Layer& layer : _walk->Layers) layer.Run.Stop();
    _walk = nullptr;
}

Animator::Layer* Animator::Find(int layer) const {
    std::vector<Layer>& layers = GetWalk()->Layers;
    return layer >= 0 && layer < int(layers.size()) ? &layers[size_t(layer)] : nullptr;
}

void Animator::Enter(Layer& layer, int state, float from) const {
    layer.State = state;
    layer.Moved = true;
    // Otherwise an atEnd transition of the new state would fire on the end of the old clip.
    layer.Ended = false;
    // Counted even when the same state is entered again, so that TellBehaviours sees a new entry.
    ++layer.Entered;
    const std::shared_ptr<Clip>& clip = layer.Now().clip.Shared();
    // From is a share of the length: 0.5 of a clip of 2 seconds starts at second 1.
    layer.Run.Start(Object(), clip, clip ? from * clip->length : 0);
}

void Animator::Play(int32_t state, int layer, float from) {
    Layer* const found = Find(layer);
    const int index = found ? found->Of->Find(state) : -1;
    if (index >= 0) return Enter(*found, index, from);
    Log::Warning(Object().Path() + " has no state \"" + NameOfId(state) + "\" on layer " +
                 std::to_string(layer));
}

float* Animator::Walk::Parameter(int32_t id) {
    if (!Graph) return nullptr;
    const auto found = std::ranges::find(Graph->Parameters, id);
    return found == Graph->Parameters.end() ? nullptr
                                            : &Parameters[size_t(found - Graph->Parameters.begin())];
}

void Animator::SetFloat(int32_t parameter, float value) {
    if (float* const found = GetWalk()->Parameter(parameter)) *found = value;
}

float Animator::GetFloat(int32_t parameter) const {
    const float* const found = GetWalk()->Parameter(parameter);
    return found ? *found : 0;
}

int32_t Animator::CurrentState(int layer) const {
    const Layer* const found = Find(layer);
    return found ? found->Now().Id : 0;
}

float Animator::NormalizedTime(int layer) const {
    const Layer* const found = Find(layer);
    // A missing layer counts as finished, so whoever waits for 1 goes on.
    return found ? float(found->Run.NormalizedTime()) : 1;
}

float Animator::StateLength(int layer) const {
    const Layer* const found = Find(layer);
    return found ? found->Now().Length() : 0;
}

// Takes the clips' own lengths; unlike in StateLength, the speed of a state does not count.
float Animator::LongestClip(int layer) const {
    float longest = 0;
    if (const Layer* const found = Find(layer))
        for (const AnimatorGraph::State& state : found->Of->states)
            if (state.clip) longest = std::max(longest, state.clip->length);
    return longest;
}

void Animator::SetLayerWeight(int layer, float weight) {
    Layer* const found = Find(layer);
    if (!found || found->Weight == weight) return;
    found->Weight = weight;
    // Needed for a layer whose clip is over: Advance would not mark it, and the new weight would
    // have no effect on what is shown.
    found->Moved = true;
}

void Animator::OnEnabled() {
    Animated::OnEnabled();
    // It may appear after this frame's turn.
    const std::shared_ptr<Walk> walk = GetWalk();
    Show(*walk);
}

void Animator::OnDisabled() {
    Animated::OnDisabled();
    if (!Object().IsActiveInHierarchy()) End();
}

bool Animator::Walk::Holds(const AnimatorGraph::Condition& condition) const {
    const float value = Parameters[condition.Parameter];
    switch (condition.Is) {
        case AnimatorGraph::Condition::Set:
            return value != 0;
        case AnimatorGraph::Condition::NotSet:
            return value == 0;
        case AnimatorGraph::Condition::Equal:
            return value == condition.Value;
        case AnimatorGraph::Condition::NotEqual:
            return value != condition.Value;
        case AnimatorGraph::Condition::Above:
            return value > condition.Value;
        case AnimatorGraph::Condition::Below:
            return value < condition.Value;
    }
    return false;
}

bool Animator::Walk::Holds(const AnimatorGraph::Transition& transition, const Layer& layer) const {
    if (transition.From >= 0 && transition.From != layer.State) return false;
    // Without this, a transition from any state with a lasting condition such as "rarity > 1"
    // would restart its target every frame.
    if (transition.From < 0 && transition.To == layer.State && !transition.HasTrigger) return false;
    if (transition.atEnd && !layer.Ended) return false;
    return std::ranges::all_of(transition.Conditions,
                               [&](const auto& condition) { return Holds(condition); });
}

void Animator::FollowTransitions(Walk& walk) {
    std::vector<size_t> used;
    for (Layer& layer : walk.Layers) {
        const auto& transitions = layer.Of->transitions;
        // The first transition that holds wins, so their order is their priority, and a layer
        // takes at most one a frame.
        const auto next =
            std::ranges::find_if(transitions, [&](const auto& t) { return walk.Holds(t, layer); });
        if (next == transitions.end()) continue;
        // Triggers hold the first places: with one trigger, parameter 0 is noted for clearing,
        // while parameter 1 is a value and stays.
        for (const AnimatorGraph::Condition& condition : next->Conditions)
            if (condition.Parameter < walk.Graph->triggers.size()) used.push_back(condition.Parameter);
        Enter(layer, next->To, 0);
    }
    // Afterwards, because one trigger may lead on in several layers.
    for (const size_t trigger : used) walk.Parameters[trigger] = 0;
}

void Animator::Show(Walk& walk) {
    // One moved layer makes all with a weight show again in their order, since several may animate
    // the same thing and the last to write wins.
    if (std::ranges::none_of(walk.Layers, &Layer::Moved)) return;
    for (Layer& layer : walk.Layers) {
        layer.Moved = false;
        if (layer.Weight > 0) layer.Run.Show();
    }
}

void Animator::Advance(double seconds) {
    const std::shared_ptr<Walk> walk = GetWalk();
    FollowTransitions(*walk);
    for (Layer& layer : walk->Layers) {
        if (layer.Run.IsOver()) continue;
        // At speed 2 a frame of 0.1 seconds takes the clip 0.2 seconds further.
        layer.Run.Advance(seconds * layer.Now().speed);
        layer.Moved = true;
    }
    Show(*walk);
    // Noted only after showing, so the end of a clip is seen for a frame before an atEnd
    // transition leaves it.
    for (Layer& layer : walk->Layers) layer.Ended = layer.Run.NormalizedTime() >= 1;
    // A hook may end this walk or cause another to begin; the remaining layers are then no longer
    // told.
    for (size_t i = 0; i < walk->Layers.size() && _walk == walk; ++i) TellBehaviours(walk->Layers[i], int(i));
    for (Layer& layer : walk->Layers) layer.Run.CallEvents(Object());
}

void Animator::TellBehaviours(Layer& layer, int index) {
    const auto tell = [&](const std::vector<Ref<AnimatorBehaviour>>& behaviours, auto hook) {
        for (const Ref<AnimatorBehaviour>& behaviour : behaviours) {
            // Asked before each call, because the hook before it may have destroyed a behaviour or
            // switched the animator off.
            if (!behaviour || !IsActiveAndEnabled()) continue;
            try {
                ((*behaviour).*hook)(*this, index);
            } catch (...) {
                Log::Exception(std::current_exception(), Object().Path() + ", a state of its animator");
            }
        }
    };
    // Compares the old Told with Entered. After the first entry 0 meets 1, so exit and enter are
    // told; in the next frame 1 meets 1 and it is an update. Two entries between frames are told
    // as one, for the last state.
    if (std::exchange(layer.Told, layer.Entered) == layer.Entered) {
        tell(layer.Behaviours, &AnimatorBehaviour::OnStateUpdate);
    } else {
        std::vector<Ref<AnimatorBehaviour>> behaviours;
        for (AnimatorBehaviour* behaviour : Object().GetAll<AnimatorBehaviour>())
            if (behaviour->state == layer.Now().name) behaviours.emplace_back(behaviour);
        // After the swap the local list holds the behaviours of the state that was left, for the
        // exit calls. On the first entry it is empty.
        layer.Behaviours.swap(behaviours);
        tell(behaviours, &AnimatorBehaviour::OnStateExit);
        tell(layer.Behaviours, &AnimatorBehaviour::OnStateEnter);
    }
    tell(layer.Behaviours, &AnimatorBehaviour::OnStateIK);
}

}
