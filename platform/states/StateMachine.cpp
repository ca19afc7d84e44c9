/*
 * Runs the state machines: in the frame's stages it updates the current states and then follows
 * the links they asked for, until no machine moves any more. Entering and leaving call hooks that
 * may themselves switch, so each raises _visit, and a loop over hooks stops once the number is no
 * longer the one it began with. A link reaches Switch either at once from Follow or by way of
 * _asked and FollowLink.
 */
#include "platform/states/StateMachine.h"

#include <algorithm>
#include <utility>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Hooks.h"

namespace Platform {

COMPONENT(StateMachine);

namespace {

// A state may lead on at once, but not for ever.
constexpr int MostLinksInTurn = 100;

std::vector<Ref<StateMachine>> s_machines;

// The hooks of states may end machines and make new ones.
template <class Take>
void ForEachMachine(const Take& take) {
    // Goes over a copy, so a machine that is added meanwhile waits for the next round.
    for (const Ref<StateMachine>& machine : std::vector(s_machines))
        if (machine && !machine->Object().IsDying()) take(*machine);
}

const Loop::Turn s_update(Stage::States, [] { ForEachMachine([](StateMachine& m) { m.Update(); }); });

void FollowLinks() {
    // One machine may ask another that had its turn before.
    for (bool followed = true; followed;) {
        followed = false;
        // No machine is passed over once another has moved, as the operator does not cut short.
        // The rounds end because Switch refuses after MostLinksInTurn, and FollowLink then gives
        // false.
        ForEachMachine([&](StateMachine& machine) { followed |= machine.FollowLink(); });
    }
    ForEachMachine([](StateMachine& machine) { machine.EndTurn(); });
}
const Loop::Turn s_links(Stage::Links, &FollowLinks);
const Loop::Turn s_lateLinks(Stage::LateLinks, &FollowLinks);

void Call(StateBehaviour& behaviour, void (StateBehaviour::*hook)(), const char* name) {
    Hooks::Call(behaviour, static_cast<void (Component::*)()>(hook), name);
}

}

std::vector<SceneObject*> StateMachine::States() const {
    std::vector<SceneObject*> states;
    // Behaviours of one object are expected in a row, so comparing with the last entry is enough
    // to list it once. States of a machine nested below this one have that machine as theirs and
    // are left out.
    for (const StateBehaviour* behaviour : Object().GetAllBelow<StateBehaviour>(Inactive::Include))
        if ((states.empty() || states.back() != &behaviour->Object()) && &behaviour->Machine() == this)
            states.push_back(&behaviour->Object());
    return states;
}

SceneObject* StateMachine::StartState() const {
    if (startState) return startState.Get();
    const std::vector<SceneObject*> states = States();
    return states.empty() ? nullptr : states.front();
}

SceneObject* StateMachine::Current() const { return _started ? _current.Get() : StartState(); }

void StateMachine::OnEnabled() { s_machines.emplace_back(this); }

void StateMachine::OnDisabled() {
    std::erase_if(s_machines,
                  [this](const Ref<StateMachine>& machine) { return machine.Id() == InstanceId(); });
}

void StateMachine::OnStart() {
    if (!_started) Enter(StartState());
}

// Disabling only takes the machine out of the turns; its state is left here.
void StateMachine::OnDestroyed() { Leave(); }

void StateMachine::Enter(SceneObject* state) {
    // Set before the hooks, so that Follow inside OnEnter finds this state as the current one.
    _started = true;
    _current = state;
    _enteredFrame = Clock::Frame();
    const int64_t visit = ++_visit;
    if (!state) return Log::Error("A state machine has no state to start with: " + Object().Path());
    for (StateBehaviour* behaviour : state->GetAll<StateBehaviour>()) {
        // Noted before the call: a behaviour that leads on from its own OnEnter still gets its
        // OnLeave, while those after it get neither.
        _entered.emplace_back(behaviour);
        Call(*behaviour, &StateBehaviour::OnEnter, "OnEnter");
        if (visit != _visit) return;
    }
}

void StateMachine::Leave() {
    ++_visit;
    _leaving = true;
    // The list is emptied first, so no behaviour is told twice. Links asked for in OnLeave are
    // ignored, as _leaving is set.
    for (const Ref<StateBehaviour>& behaviour : std::exchange(_entered, {}))
        if (behaviour) Call(*behaviour, &StateBehaviour::OnLeave, "OnLeave");
    _leaving = false;
}

void StateMachine::Switch(SceneObject& from, const StateLink& link) {
    // A start state may ask to go on before the machine has started. It is entered first, and
    // since that may already lead elsewhere, the current state is checked afterwards.
    if (!_started) Enter(StartState());
    if (_current != &from || !link) return;
    // Counts up to EndTurn. Calls 1 to 100 switch, the 101st logs the error, and later ones return
    // without a word.
    if (_followed++ >= MostLinksInTurn) {
        if (_followed == MostLinksInTurn + 1)
            Log::Error("States lead to each other without end: " + from.Path());
        return;
    }
    _asked = {};
    // A copy, since the link may be a field of a behaviour that the leaving hooks destroy.
    const StateLink to = link;
    Leave();
    Enter(to.Get());
}

bool StateMachine::FollowLink() {
    // Taken out first, so that a request is used up even when it is not followed.
    const StateLink link = std::exchange(_asked, {});
    SceneObject* const from = Current();
    if (!link || !from) return false;
    const int64_t visit = _visit;
    Switch(*from, link);
    return visit != _visit;
}

void StateMachine::Update() {
    if (!_started || _enteredFrame == Clock::Frame()) return;
    const int64_t visit = _visit;
    // A copy again, as a hook that switches replaces the list during the loop.
    for (const Ref<StateBehaviour>& behaviour : std::vector(_entered)) {
        if (behaviour) Call(*behaviour, &StateBehaviour::OnUpdate, "OnUpdate");
        if (visit != _visit) return;
    }
}

StateMachine& StateBehaviour::Machine() const {
    return Need(Object().GetAbove<StateMachine>(Inactive::Include));
}

void StateBehaviour::Follow(const StateLink& link, FollowTime time) {
    // A machine that has ended, or is not running, would enter a state that it never leaves.
    StateMachine* const found = Object().GetAbove<StateMachine>(Inactive::Include);
    if (!found || found->Object().IsDying() || !found->Object().IsActiveInHierarchy()) return;
    StateMachine& machine = *found;
    if (!link || machine._leaving || machine.Current() != &Object()) return;
    if (time == Now)
        machine.Switch(Object(), link);
    else if (!machine._asked)
        machine._asked = link;
}

}
