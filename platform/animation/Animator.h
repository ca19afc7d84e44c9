#pragma once

#include <vector>

#include "platform/animation/Animated.h"
#include "platform/animation/AnimatorGraph.h"
#include "platform/animation/ClipRun.h"

namespace Platform {

class AnimatorBehaviour;

// Walks through the states of a graph, each with its clip; there is no transition between two poses. States
// and parameters are named by Id(name), and a name that the graph lacks is harmless. While the component is
// off all stands still. A hidden object goes back to the start state and the authored parameters.
class Animator : public Animated {
  public:
    Asset<AnimatorGraph> graph;
    FIELDS(graph);

    bool HasStates() const { return !GetWalk()->Layers.empty(); }

    // A trigger stays set until a transition uses it.
    void SetTrigger(int32_t trigger) { SetFloat(trigger, 1); }
    void ResetTrigger(int32_t trigger) { SetFloat(trigger, 0); }
    void SetBool(int32_t parameter, bool value) { SetFloat(parameter, value); }
    void SetInt(int32_t parameter, int32_t value) { SetFloat(parameter, float(value)); }
    void SetFloat(int32_t parameter, float value);
    float GetFloat(int32_t parameter) const;
    int32_t GetInt(int32_t parameter) const { return int32_t(GetFloat(parameter)); }
    bool IsSet(int32_t parameter) const { return GetFloat(parameter) != 0; }

    // At once the current state. It begins this part of its length after its start: 1 shows its end.
    void Play(int32_t state, int layer = 0, float from = 0);

    // These work from the moment the object is made. A layer that is not there has no state.
    int32_t CurrentState(int layer = 0) const;
    // In lengths of the state: at least 1 once its clip has come to its end.
    float NormalizedTime(int layer = 0) const;
    // In seconds.
    float StateLength(int layer = 0) const;
    float LongestClip(int layer = 0) const;
    void SetLayerWeight(int layer, float weight);

    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(double seconds) override;

  private:
    struct Layer {
        const AnimatorGraph::Layer* Of;
        int State = -1;
        ClipRun Run;
        float Weight = 1;
        // It has something new to show.
        bool Moved = false;
        // Its clip was at its end when the last frame was done.
        bool Ended = false;
        // Counts the states entered, and those of which the behaviours know.
        uint32_t Entered = 0, Told = 0;
        std::vector<Ref<AnimatorBehaviour>> Behaviours;

        const AnimatorGraph::State& Now() const { return Of->states[size_t(State)]; }
    };

    // The graph under way.
    struct Walk {
        std::shared_ptr<AnimatorGraph> Graph;
        std::vector<Layer> Layers;
        std::vector<float> Parameters;

        float* Parameter(int32_t id);
        bool Holds(const AnimatorGraph::Condition& condition) const;
        bool Holds(const AnimatorGraph::Transition& transition, const Layer& layer) const;
    };

    // Begins when it is first asked for: others ask in their created hooks.
    const std::shared_ptr<Walk>& GetWalk() const;
    std::shared_ptr<Walk> Begin() const;
    void End();
    Layer* Find(int layer) const;
    void Enter(Layer& layer, int state, float from) const;
    void FollowTransitions(Walk& walk);
    void Show(Walk& walk);
    void TellBehaviours(Layer& layer, int index);

    // Held while it is gone through: what is called then may end it and begin another.
    mutable std::shared_ptr<Walk> _walk;
};

// What happens while an animator is in a state. It stands beside the animator, on the same object.
class AnimatorBehaviour : public Component {
  public:
    // Its name, on whatever layer.
    std::string state;
    FIELDS(state);

    virtual void OnStateEnter([[maybe_unused]] Animator& animator, [[maybe_unused]] int layer) {}
    // Every frame from the next one on.
    virtual void OnStateUpdate([[maybe_unused]] Animator& animator, [[maybe_unused]] int layer) {}
    virtual void OnStateExit([[maybe_unused]] Animator& animator, [[maybe_unused]] int layer) {}
    // Every frame after these, when the clips have posed the object: limbs can now reach for something.
    virtual void OnStateIK([[maybe_unused]] Animator& animator, [[maybe_unused]] int layer) {}
};

}
