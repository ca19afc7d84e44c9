/*
 * Turns a table of states into one AnimatorGraph and shares it among the animators on or just
 * below a component's object. Every state uses the same clip, whose length is what an atEnd
 * transition has to wait for. The parameters that the conditions need are gathered from their text
 * on the way.
 */
#include "platform/animation/PlainAnimator.h"

#include <algorithm>

#include "platform/animation/Animator.h"
#include "platform/scene/Calls.h"

namespace Platform {

namespace {

Asset<AnimatorGraph> MakeGraph(std::span<const AnimatorState> states) {
    const auto clip = std::make_shared<Clip>();
    clip->length = 0.1f;
    const auto graph = std::make_shared<AnimatorGraph>();
    AnimatorGraph::Layer& layer = graph->layers.emplace_back();
    std::vector<std::string> values, all;
    for (const AnimatorState& state : states) {
        layer.states.push_back({.name = state.Name, .clip = clip});
        const std::string when = state.When;
        if (!when.empty()) {
            const size_t start = when.find_first_not_of("! "), end = when.find_first_of(" !=<>", start);
            all.push_back(when.substr(start, end - start));
            // A condition that negates or compares names a value, a bare name a trigger: "!Open"
            // and "Speed > 2" give the values Open and Speed, "Jump" alone a trigger.
            if (start > 0 || end != std::string::npos) values.push_back(all.back());
            layer.transitions.push_back({.to = state.Name, .when = {when}});
        }
        if (*state.Next) layer.transitions.push_back({.from = state.Name, .to = state.Next, .atEnd = true});
    }
    // Only after all states, since a later condition may still show that a bare name is a value.
    for (const std::string& name : all) {
        const bool isKnown = std::ranges::find(graph->triggers, name) != graph->triggers.end();
        if (std::ranges::find(values, name) == values.end() && !isKnown) graph->triggers.push_back(name);
    }
    for (const std::string& name : values) graph->values.push_back({.name = name});
    graph->OnLoaded();
    return graph;
}

}

void GivePlainStates(Component& component, std::span<const AnimatorState> states) {
    const Asset<AnimatorGraph> graph = MakeGraph(states);
    bool given = false;
    for (SceneObject* object : component.Object().Children(false, true)) {
        Animator* const animator = object->Get<Animator>();
        // An animator that already has a graph keeps it.
        if (!animator || animator->graph) continue;
        animator->graph = graph;
        given = true;
    }
    if (!given) component.Object().Add<Animator>()->graph = graph;
}

}
