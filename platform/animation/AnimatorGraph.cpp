/*
 * Turns the names in a loaded graph into ids and indexes, so that the animator need not compare
 * text while it runs. OnLoaded lists the parameters and gives the states their ids, then has
 * Resolve look up the states of each transition and Read take its conditions apart. A transition
 * that fails is dropped, and the first error is thrown once everything else is ready for use.
 */
#include "platform/animation/AnimatorGraph.h"

#include <algorithm>
#include <charconv>

#include "platform/core/Error.h"
#include "platform/core/Id.h"

namespace Platform {

namespace {

DATA_ASSET(AnimatorGraph);

std::string_view Trim(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

}

int AnimatorGraph::Layer::Find(int32_t state) const {
    const auto found = std::ranges::find(states, state, &State::Id);
    return found == states.end() ? -1 : int(found - states.begin());
}

AnimatorGraph::Condition AnimatorGraph::Read(const std::string& text) const {
    // "!=" has to stand before "=", or "rarity != 2" would be split at the "=" and leave "rarity
    // !" as the name.
    static constexpr std::pair<std::string_view, Condition::Kind> signs[] = {{"!=", Condition::NotEqual},
                                                                             {"=", Condition::Equal},
                                                                             {">", Condition::Above},
                                                                             {"<", Condition::Below}};
    Condition condition{.Parameter = 0, .Is = Condition::Set, .Value = 0};
    std::string_view name = text;
    for (const auto& [sign, kind] : signs) {
        const size_t at = name.find(sign);
        if (at == std::string_view::npos) continue;
        const std::string_view number = Trim(name.substr(at + sign.size()));
        const char* const end = number.data() + number.size();
        // The number must reach to the end of the text: "2x" stops at the x and is refused.
        if (std::from_chars(number.data(), end, condition.Value).ptr != end)
            throw ArgumentError("\"" + text + "\" needs a number", "when");
        condition.Is = kind;
        name = name.substr(0, at);
        break;
    }
    name = Trim(name);
    // A leading "!" negates only a condition without a sign.
    if (condition.Is == Condition::Set && name.starts_with('!')) {
        condition.Is = Condition::NotSet;
        name = Trim(name.substr(1));
    }
    const auto parameter = std::ranges::find(Parameters, Id(name));
    if (parameter == Parameters.end())
        throw ArgumentError("There is no trigger and no value \"" + std::string(name) + '"', "when");
    // An index into triggers and values together, so one below triggers.size() is a trigger.
    condition.Parameter = size_t(parameter - Parameters.begin());
    return condition;
}

void AnimatorGraph::Resolve(Transition& transition, const Layer& layer) const {
    const auto find = [&](const std::string& name) {
        const int state = layer.Find(Id(name));
        if (state < 0) throw ArgumentError("There is no state \"" + name + '"', "transitions");
        return state;
    };
    transition.From = transition.from.empty() ? -1 : find(transition.from);
    transition.To = find(transition.to);
    transition.Conditions.clear();
    transition.HasTrigger = false;
    for (const std::string& text : transition.when) {
        transition.Conditions.push_back(Read(text));
        transition.HasTrigger |= transition.Conditions.back().Parameter < triggers.size();
    }
}

void AnimatorGraph::OnLoaded() {
    // Must be complete before the transitions are resolved, because Read searches it. Clearing
    // keeps a second load from adding everything twice.
    Parameters.clear();
    for (const std::string& trigger : triggers) Parameters.push_back(Id(trigger));
    for (const Value& value : values) Parameters.push_back(Id(value.name));
    std::exception_ptr failure;
    for (Layer& layer : layers) {
        // All ids of the layer come first, since a transition may lead to any of its states.
        for (State& state : layer.states) state.Id = Id(state.name);
        std::erase_if(layer.transitions, [&](Transition& transition) {
            try {
                Resolve(transition, layer);
                return false;
            } catch (const Error&) {
                if (!failure) failure = std::current_exception();
                return true;
            }
        });
        // The animator takes the first transition that holds, so those from any state go before
        // the others. Within both groups the authored order stays.
        std::ranges::stable_partition(layer.transitions, [](const Transition& t) { return t.From < 0; });
    }
    if (failure) std::rethrow_exception(failure);
}

}
