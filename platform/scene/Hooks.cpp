/*
 * Turns changes of activity, additions and destruction into hook calls on components, and runs the
 * hooks of the frame from the loop turns registered at the end. Enable puts a component into the
 * update lists and the start queue, Disable takes it out of the lists again. Destroying only dooms
 * and queues; RunDestruction later calls the last hooks and frees the memory. Hooks may call back
 * into this code, so state flags are set before a hook runs and checked anew after others have
 * run.
 */
#include "platform/scene/Hooks.h"

#include <algorithm>
#include <deque>
#include <string>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/NameIndex.h"
#include "platform/scene/Search.h"

namespace Platform {

namespace {

// The first argument picks the list's entry in a component's _updateSlots, so the three must
// differ and stay within that array.
UpdateList s_updates(0, &Component::OnUpdate, "OnUpdate");
UpdateList s_lateUpdates(1, &Component::OnLateUpdate, "OnLateUpdate");
UpdateList s_fixedUpdates(2, &Component::OnFixedUpdate, "OnFixedUpdate");

// Raw pointers: a component must be erased here before it is deleted, or RunStarts would touch
// freed memory.
std::vector<Component*> s_toStart;
std::deque<SceneObject*> s_destroyed;
std::deque<Component*> s_destroyedComponents;
double s_fixedTime = 0;

constexpr double FixedStep = 0.02;
constexpr int MostFixedSteps = 5;

// Within an object created and enabled hooks go by Order.
void AppendInOrder(std::vector<Component*>& to, const std::vector<Component*>& components) {
    // Only the appended part is sorted, so objects keep their order among themselves; the stable
    // sort leaves components of equal Order as listed.
    const auto first = ptrdiff_t(to.size());
    to.insert(to.end(), components.begin(), components.end());
    const auto order = [](const Component* c) { return c->Type().order; };
    if (!std::ranges::is_sorted(to.begin() + first, to.end(), {}, order)) {
        std::ranges::stable_sort(to.begin() + first, to.end(), {}, order);
    }
}

// An empty list with the room of an earlier one: effects and widgets are shown and hidden all the time.
struct ScratchList : std::vector<Component*> {
    // A hook can lead to a nested FollowActivity, so a list leaves the spares while in use and the
    // inner call gets another.
    ScratchList() {
        if (Spare().empty()) return;
        swap(Spare().back());
        Spare().pop_back();
    }
    ScratchList(const ScratchList&) = delete;
    ~ScratchList() {
        clear();
        swap(Spare().emplace_back());
    }

    // Never destroyed: static objects may hide theirs as they go.
    static std::vector<std::vector<Component*>>& Spare() {
        static auto& spare = *new std::vector<std::vector<Component*>>;
        return spare;
    }
};

// The searches find what is active and not dying.
void ListForSearches(SceneObject& object, bool listed) {
    const auto change = listed ? &NameIndex::Add : &NameIndex::Remove;
    (NameIndex::Names().*change)(object.Name(), object);
    (NameIndex::Tags().*change)(object.Tag(), object);
    for (Component* component : object.Components()) {
        // A dying component left the type index in DestroyLater and must not be put back or taken
        // out twice.
        if (component->IsDying()) continue;
        if (listed) {
            TypeIndex::Add(*component);
        } else {
            TypeIndex::Remove(*component);
        }
    }
}

void CollectTree(SceneObject& object, std::vector<SceneObject*>& to) {
    to.push_back(&object);
    for (SceneObject* child : object.Children()) CollectTree(*child, to);
}

}

void UpdateList::Add(Component& component) {
    int32_t& slot = component._updateSlots[_slot];
    if (slot >= 0) return;
    auto& components = _groups[component.Type().order].components;
    slot = int32_t(components.size());
    components.push_back(&component);
}

void UpdateList::Remove(Component& component) {
    int32_t& slot = component._updateSlots[_slot];
    if (slot < 0) return;
    Group& group = _groups[component.Type().order];
    // A null keeps the others in place, as Run may be walking this list. With A, B, C at 0, 1, 2,
    // removing B leaves C at 2; the next Run closes the gap and sets its slot to 1.
    group.components[size_t(slot)] = nullptr;
    group.gaps = true;
    slot = -1;
}

void UpdateList::Run() {
    // What is enabled meanwhile has its first turn in the next frame, whatever its order.
    for (auto& [order, group] : _groups) {
        auto& components = group.components;
        if (std::exchange(group.gaps, false)) {
            std::erase(components, nullptr);
            for (size_t i = 0; i < components.size(); ++i) components[i]->_updateSlots[_slot] = int32_t(i);
        }
        group.turns = components.size();
    }
    for (auto& [order, group] : _groups) {
        // By index, since a hook may enable a component and so make the vector move. One switched
        // off and on again meanwhile lands behind turns and waits for the next run.
        for (size_t i = 0; i < group.turns; ++i) {
            Component* const component = group.components[i];
            if (!component || !component->_started) continue;
            try {
                (component->*_hook)();
            } catch (...) {
                Log::Exception(std::current_exception(), component->Object().Path() + ": " + _name);
            }
        }
    }
}

void Hooks::Call(Component& component, void (Component::*hook)(), const char* name) {
    const Loop::PutOffQuitting untilItReturns;
    try {
        (component.*hook)();
    } catch (...) {
        Log::Exception(std::current_exception(),
                       component.Object().Path() + ", " + component.Type().name + "::" + name);
    }
}

void Hooks::ListForUpdates(Component& component, bool listed) {
    const ComponentType& type = component.Type();
    const auto change = listed ? &UpdateList::Add : &UpdateList::Remove;
    if (type.hasUpdate) (s_updates.*change)(component);
    if (type.hasLateUpdate) (s_lateUpdates.*change)(component);
    if (type.hasFixedUpdate) (s_fixedUpdates.*change)(component);
}

// From now on its hooks of the frame are called, the start hook first.
void Hooks::TakeTurns(Component& component) {
    // Listed even before its OnStart: UpdateList::Run passes over it until _started is set.
    // Without a start hook that is at once; _startQueued keeps one switched off and on from being
    // queued twice.
    ListForUpdates(component, true);
    if (component._started) return;
    if (!component.Type().hasStart) {
        component._started = true;
    } else if (!std::exchange(component._startQueued, true)) {
        s_toStart.push_back(&component);
    }
}

void Hooks::Enable(Component& component) {
    if (component._running || !component._created || component._ended || component._dying ||
        !component.IsActiveAndEnabled())
        return;
    component._running = true;
    // In a dying object it is enabled without turns; MarkDying grants them if the object is moved
    // out in time.
    if (!component._object->_dying) TakeTurns(component);
    Call(component, &Component::OnEnabled, "OnEnabled");
}

void Hooks::Disable(Component& component) {
    if (!std::exchange(component._running, false)) return;
    ListForUpdates(component, false);
    Call(component, &Component::OnDisabled, "OnDisabled");
}

// Updates the activity flags and gathers whose state changed, but calls no hook, so the child
// lists hold still during the walk. An object that stays active is still searched, as something
// below may have changed.
void Hooks::CollectActivity(SceneObject& object, bool activeAbove, std::vector<Component*>& awake,
                            std::vector<Component*>& asleep) {
    const bool active = activeAbove && object._active;
    if (active != object._activeInHierarchy) {
        object._activeInHierarchy = active;
        AppendInOrder(active ? awake : asleep, object._components);
        if (!object._dying) ListForSearches(object, active);
    } else if (!active) {
        return;  // nothing below was or is active
    }
    for (SceneObject* child : object._children) CollectActivity(*child, active, awake, asleep);
}

// Flags change for the whole tree first, then come the passes for OnDisabled, the end of routines,
// OnCreated and OnEnabled. So OnEnabled finds the other components that woke with it already
// created.
void Hooks::FollowActivity(std::span<SceneObject* const> tops) {
    ScratchList awake, asleep;
    for (SceneObject* top : tops) {
        // Without a parent, an object counts as active only in a loaded scene, so a template,
        // which has no scene, stays asleep.
        const bool above =
            top->_parent ? top->_parent->_activeInHierarchy : top->_scene && top->_scene->_loaded;
        if (top->_parent) ++top->_parent->_treeChanges;
        CollectActivity(*top, above, awake, asleep);
    }
    for (Component* component : asleep) {
        // An earlier hook may have switched it on again; then it keeps running and gets no
        // OnDisabled.
        if (!component->IsActiveAndEnabled()) Disable(*component);
    }
    for (Component* component : asleep) {
        if (!component->_object->_activeInHierarchy) component->_routines.StopAll();
    }
    for (Component* component : awake) {
        if (!std::exchange(component->_created, true)) Call(*component, &Component::OnCreated, "OnCreated");
    }
    for (Component* component : awake) Enable(*component);
}

void Hooks::SwitchComponent(Component& component) {
    ++component._object->_treeChanges;
    if (component._enabled) {
        Enable(component);
    } else {
        Disable(component);
    }
}

void Hooks::Added(Component& component) {
    ++component._object->_treeChanges;
    if (!component._object->_activeInHierarchy) return;
    if (!component._object->_dying) TypeIndex::Add(component);
    component._created = true;
    Call(component, &Component::OnCreated, "OnCreated");
    Enable(component);
}

void Hooks::EnterScene(SceneObject& object, Scene* scene, bool dying) {
    object._scene = scene;
    object._dying = dying;
}

// What is dying stands still until the end of the frame; what is moved out of it goes on.
void Hooks::MarkDying(SceneObject& top, bool dying) {
    if (top._dying == dying) return;
    top._dying = dying;
    for (Component* component : top._components) {
        // Its own destruction has already paused and unlisted it, and moving the object out must
        // not undo that.
        if (component->_dying) continue;
        component->_routines.SetPaused(dying);
        if (!component->_running) continue;
        if (dying) {
            ListForUpdates(*component, false);
        } else {
            // More than listing: RunStarts may have dropped it from its queue while the object was
            // dying, so a start hook still owed is queued again.
            TakeTurns(*component);
        }
    }
    if (top._activeInHierarchy) ListForSearches(top, !dying);
    for (SceneObject* child : top._children) MarkDying(*child, dying);
}

bool Hooks::HasBegunToEnd(const SceneObject& top) {
    const auto ended = [](const Component* component) { return component->_ended && !component->_dying; };
    return std::ranges::any_of(top._components, ended) ||
           std::ranges::any_of(top._children, [](const SceneObject* child) { return HasBegunToEnd(*child); });
}

void Hooks::EnableAgain(SceneObject& top) {
    for (SceneObject* object : top.Children(true, true)) {
        for (Component* component : std::vector(object->_components)) Enable(*component);
    }
}

// Ends its life and that of its components; the hooks follow.
void Hooks::Doom(SceneObject& object) {
    object._destroyed = true;
    // Out of the siblings but with _parent kept: goesWithIt in RunDestruction still has to walk
    // upwards from here.
    if (auto* siblings = object.Siblings()) std::erase(*siblings, &object);
    object.EndLife();
    for (Component* component : object._components) component->EndLife();
    MarkDying(object, true);
}

void Hooks::DestroyLater(SceneObject& object) {
    if (object._destroyed) return;
    if (!object._scene && !object._parent)
        return Log::Error(object.Path() + " is a template, which ends with its last holder");
    if (object._parent) {
        object._parent->_hadDestroyedChildren = true;
        ++object._parent->_treeChanges;
    }
    // Before what it hangs in, which its hooks may still ask for.
    const auto before =
        object._dying ? std::ranges::find_if(s_destroyed,
                                             [&](const SceneObject* other) { return object.IsBelow(*other); })
                      : s_destroyed.end();
    // With X and A queued, destroying B below A gives X, B, A. If nothing queued holds it, it goes
    // to the end.
    s_destroyed.insert(before, &object);
    Doom(object);
}

void Hooks::DestroyLater(Component& component) {
    if (std::exchange(component._dying, true) || component._object->_destroyed) return;
    ++component._object->_treeChanges;
    component.EndLife();
    component._routines.SetPaused(true);
    ListForUpdates(component, false);
    TypeIndex::Remove(component);
    s_destroyedComponents.push_back(&component);
}

void Hooks::RunStarts() {
    // A start hook may make what has to start before the first update too.
    for (int round = 0; !s_toStart.empty() && round < MostRounds; ++round) {
        // Hooks fill a fresh queue while this one is walked, so Order sorts within a round only.
        // What is left after MostRounds waits for the next call.
        std::vector<Component*> now = std::exchange(s_toStart, {});
        std::ranges::stable_sort(now, {}, [](const Component* c) { return c->Type().order; });
        for (Component* component : now) {
            component->_startQueued = false;
            if (!component->_running || component->_dying || component->_object->_dying) continue;
            component->_started = true;
            Call(*component, &Component::OnStart, "OnStart");
        }
    }
}

void Hooks::RunFixedUpdates() {
    // Holds what fixed steps have not used up: 0.01 left and a delta of 0.035 give 0.045, so two
    // steps run and 0.005 stays. A delta of 0.5 is cut to 0.1, five steps, and the rest is
    // dropped.
    s_fixedTime = std::min(s_fixedTime + Clock::GameDelta(), MostFixedSteps * FixedStep);
    // The small tolerance saves a step when repeated subtraction ends just below 0.02.
    for (; s_fixedTime >= FixedStep - 1e-9; s_fixedTime -= FixedStep) s_fixedUpdates.Run();
}

void Hooks::RunUpdates() { s_updates.Run(); }

void Hooks::RunLateUpdates() {
    // What the updates have made gets its OnStart before its first late update; the second call
    // serves what late updates have made.
    RunStarts();
    s_lateUpdates.Run();
    RunStarts();
}

bool Hooks::IsLeftToEnd(const Component* component) { return component->_created && !component->_ended; }

void Hooks::EndComponent(Component& component) {
    if (!IsLeftToEnd(&component)) return;
    // Set first: from here Enable refuses the component, and a nested call returns at once.
    component._ended = true;
    // Another's last hook may have switched it on again.
    Disable(component);
    component._routines.StopAll();
    Call(component, &Component::OnDestroyed, "OnDestroyed");
}

// Ends everything below, with its hooks; these may move things out, or in.
void Hooks::EndTree(SceneObject& top) {
    // Taken before a hook runs. stillHere is asked before each step, so what a hook moves out is
    // spared from then on; what it moves in waits for RunDestruction's next round.
    std::vector<SceneObject*> objects;
    CollectTree(top, objects);
    std::vector<Component*> components;
    for (SceneObject* object : objects) AppendInOrder(components, object->_components);
    const auto stillHere = [&](const Component* c) { return c->_object->IsBelow(top); };
    for (Component* component : components) {
        if (stillHere(component)) Disable(*component);
    }
    for (Component* component : components) {
        if (stillHere(component)) component->_routines.StopAll();
    }
    for (Component* component : components) {
        if (stillHere(component)) EndComponent(*component);
    }
}

// Destructors, and what routines give back, find every reference into the tree false and all of it there.
void Hooks::Delete(SceneObject& top) {
    std::vector<SceneObject*> objects;
    CollectTree(top, objects);
    for (SceneObject* object : objects) {
        object->_destroyed = true;
        object->EndLife();
        for (Component* component : object->_components) component->EndLife();
    }
    if (top._scene) Details::RoutineList::FreeOrphans();
    // Backwards through a list with parents first, so children lose their components before their
    // parents. The test precedes the decrement, which suits the unsigned index: 3 gives 2, 1, 0.
    for (size_t i = objects.size(); i-- > 0;) {
        objects[i]->_placeRule = nullptr;
        for (Component* component : std::exchange(objects[i]->_components, {})) delete component;
    }
    Free(top);
}

void Hooks::Free(SceneObject& object) {
    for (SceneObject* child : object._children) Free(*child);
    // Children destroyed on their own have left _children and outlive this object in the queue;
    // without this their _parent would point to freed memory.
    if (object._hadDestroyedChildren) {
        for (SceneObject* child : s_destroyed) {
            if (child->_parent == &object) child->_parent = nullptr;
        }
    }
    delete &object;
}

void Hooks::EndTopObjects(std::vector<SceneObject*>& objects) {
    // Hooks may leave something new behind.
    for (int round = 0; !objects.empty() && round < MostRounds; ++round) {
        // Ends only if objects is the very list that Siblings returns for its members, as Doom
        // then takes the front out.
        while (!objects.empty()) {
            s_destroyed.push_back(objects.front());
            Doom(*objects.front());
        }
        RunDestruction();
    }
}

void Hooks::RunDestruction() {
    while (!s_destroyed.empty() || !s_destroyedComponents.empty()) {
        while (!s_destroyedComponents.empty()) {
            Component* const component = s_destroyedComponents.front();
            s_destroyedComponents.pop_front();
            Disable(*component);
            component->_routines.StopAll();
            EndComponent(*component);
            std::erase(component->_object->_components, component);
            if (ComponentAs<PlaceRule>(component)) component->_object->_placeRule = nullptr;
            std::erase(s_toStart, component);
            Details::RoutineList::FreeOrphans();
            delete component;
        }
        if (s_destroyed.empty()) break;
        SceneObject* const top = s_destroyed.front();
        s_destroyed.pop_front();
        // A hook may have put something in that has not ended yet.
        int round = 0;
        // Components already ended are passed over, so a further round reaches just the newcomers.
        // MostRounds bounds hooks that keep adding.
        do {
            EndTree(*top);
        } while (
            ++round < MostRounds &&
            std::ranges::any_of(
                top->Children(true, true),
                [](const auto* object) { return std::ranges::any_of(object->_components, &IsLeftToEnd); }));
        // What its hooks have destroyed below it has its own turn, and may yet let something out.
        const auto goesWithIt = [&](const Component* component) {
            // Climbs to the nearest destroyed object. If a hook destroyed B below this top A, a
            // component under B stops at B and stays queued; one directly under A goes now.
            const SceneObject* at = component->_object;
            while (at && !at->_destroyed) at = at->_parent;
            return at == top;
        };
        std::erase_if(s_toStart, goesWithIt);
        std::erase_if(s_destroyedComponents, goesWithIt);
        Delete(*top);
    }
}

namespace {

// Defined after the lists above, so these are built later and destroyed earlier than the lists
// they work on.
const Loop::Turn s_fixedTurn(Stage::FixedUpdate, &Hooks::RunFixedUpdates);
const Loop::Turn s_startTurn(Stage::Start, &Hooks::RunStarts);
const Loop::Turn s_updateTurn(Stage::Update, &Hooks::RunUpdates);
const Loop::Turn s_lateTurn(Stage::LateUpdate, &Hooks::RunLateUpdates);
const Loop::Turn s_destructionTurn(Stage::Destruction, &Hooks::RunDestruction);

}

}
