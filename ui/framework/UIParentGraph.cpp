/*
 * Ties the behaviours of a screen's template to the nodes and edges of its graph, and finds them
 * again for the walk. Gather sorts them in when the screen is created: a screen behaviour is bound
 * to a node by name at once, while an edge's behaviour is merely listed and matched when
 * BehaviourOfEdge asks for it. What is added here is switched off for the loop, because the runner
 * starts and updates it. The removing methods end a behaviour and take it off the lists before
 * they destroy it.
 */
#include <algorithm>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIParent.h"
#include "ui/framework/graph/UITransitionBehaviour.h"

namespace Tovanel::UI {

// Behaviours may outlive the runner while their object dies, and must not reach back to it then.
UIParent::~UIParent() {
    for (UIBehaviour* behaviour : _uiBehaviours) behaviour->_uiParent = nullptr;
}

// What stands below another runner is that one's.
void UIParent::Gather(SceneObject& object) {
    // An object's own components come before its children, so the lists follow the order of the
    // template, which is also the order in which behaviours are told and found.
    for (Component* component : object.Components()) {
        if (auto* behaviour = ComponentAs<UIBehaviour>(component)) AddUIBehaviour(*behaviour);
        if (auto* behaviour = ComponentAs<UITransitionBehaviour>(component))
            AddTransitionBehaviour(*behaviour);
    }
    for (int i = 0; i < object.ChildCount(); ++i)
        if (!object.Child(i)->Get<UIParent>()) Gather(*object.Child(i));
}

SubWindowNode& UIParent::AddDoor(const Door& door) {
    SubWindowNode& node = _blueprint.AddSubWindowNode();
    node.Door = door;
    // The door's name becomes the node's, so ChangeView reaches the window by it, and a behaviour
    // that names the door joins this node.
    _blueprint.ChangeNodeName(node.Id, door.Name());
    return node;
}

void UIParent::AddUIBehaviour(UIBehaviour& behaviour) {
    const UINode* node = _blueprint.GetNodeFromName(behaviour.node);
    if (!node) {
        // Behaviours with the same node name share one node. An unknown name makes one:
        // "StationaryTop" a stationary view, by its beginning, and "List" a plain view.
        node = behaviour.node.starts_with(StationaryNodeName) ? &_blueprint.AddStationaryViewNode()
                                                              : &_blueprint.AddViewNode();
        _blueprint.ChangeNodeName(node->Id, behaviour.node);
    }
    // Or the loop would start and update it too.
    behaviour.SetEnabled(false);
    behaviour._uiParent = this;
    behaviour._viewId = node->Id;
    // Nothing is started here. One that is added to the current node later waits until that node's
    // behaviours are enabled again.
    _uiBehaviours.push_back(&behaviour);
}

void UIParent::AddTransitionBehaviour(UITransitionBehaviour& behaviour) {
    behaviour.SetEnabled(false);
    _uiTransitionBehaviours.emplace_back(behaviour);
}

void UIParent::Forget(UIBehaviour& behaviour) {
    for (auto* list : {&_uiBehaviours, &_updateBehaviours, &_closeTriggerReceivers})
        std::erase(*list, &behaviour);
    behaviour._uiParent = nullptr;
}

void UIParent::RemoveUIBehaviour(UIBehaviour& behaviour) {
    if (behaviour._uiParent != this) return;
    // OnEnd runs while the behaviour still has its runner; then the lists let go of it, and the
    // back key is given up if it was the last receiver.
    End(behaviour);
    Forget(behaviour);
    FollowEscapeKey();
    Destroy(&behaviour);
}

void UIParent::RemoveTransitionBehaviour(UITransitionBehaviour& behaviour) {
    // Destroys it only if it was on this runner's list.
    if (std::erase(_uiTransitionBehaviours, Ref(behaviour))) Destroy(&behaviour);
}

void UIParent::RemoveTransition(int32_t transitionId) {
    const UITransition* const edge = _blueprint.GetTransitionFromId(transitionId);
    if (!edge) return;
    // A copy, since each removal changes the list.
    for (const auto& behaviour : std::vector(_uiTransitionBehaviours)) {
        // Takes the behaviours that name both ends, as in "Base->Shop". One that names a single
        // end, or none, may serve other edges and stays.
        if (behaviour && behaviour->edge.From + "->" + behaviour->edge.To == edge->Name)
            RemoveTransitionBehaviour(*behaviour);
    }
    _blueprint.RemoveTransition(transitionId);
}

void UIParent::RemoveNode(int32_t nodeId) {
    if (nodeId == UIBlueprint::BaseViewNodeId || nodeId == UIBlueprint::ExitNodeId) return;
    // The walk holds ids of nodes, which must not vanish under it, so leave the node and let
    // transitions and fetches end first.
    if (nodeId == _currentNodeId || IsInTransition()) throw InvalidOperation("The graph is in use");
    for (UIBehaviour* behaviour : GetUIBehaviours(nodeId)) RemoveUIBehaviour(*behaviour);
    for (const UITransition* edge : _blueprint.GetTransitionContains(nodeId)) RemoveTransition(edge->Id);
    // The id may belong to a view or to a door, so both are asked.
    _blueprint.RemoveViewNode(nodeId);
    _blueprint.RemoveSubWindowNode(nodeId);
}

UINode& UIParent::NodeNamed(const std::string& name) const {
    if (UINode* node = _blueprint.GetNodeFromName(name)) return *node;
    throw ArgumentError(Format("{0} has no node and no door \"{1}\"", Object().Name(), name), "destination");
}

// What a door or an exit brings along; empty where it is nothing.
std::string UIParent::ClassOfEdge(const UINode& source, const UINode& destination) const {
    // The way in goes first: from door A to door B, what B brings in counts, not what A has for
    // the way back.
    if (const SubWindowNode* door = _blueprint.GetSubWindowNodeFromId(destination.Id))
        return door->Door.in.empty() ? "ModalWindowTransition" : door->Door.in;
    const SubWindowNode* const left = _blueprint.GetSubWindowNodeFromId(source.Id);
    if (left && !left->Door.back.empty()) return left->Door.back;
    // Reached when the source is no door or names no way back, so a door's own way back also
    // serves when it leads to the exit.
    return destination.Id == UIBlueprint::ExitNodeId ? ExitEdgeClass(source) : "";
}

UITransitionBehaviour* UIParent::FindBehaviourOfEdge(const UINode& source, const UINode& destination) const {
    // One that names both ends goes before one that names the destination, and that before the source.
    const std::pair<std::string_view, std::string_view> ends[] = {
        {source.Name, destination.Name}, {"", destination.Name}, {source.Name, ""}};
    // The order of the ends outweighs the order of the list: for Base to Shop, one that names both
    // wins over an earlier one that names just Shop. Among equals the first added is taken.
    for (const auto& [from, to] : ends) {
        for (const auto& behaviour : _uiTransitionBehaviours)
            if (behaviour && behaviour->edge.From == from && behaviour->edge.To == to) return behaviour.Get();
    }
    // One that names no edge serves all that ask for its class.
    const ComponentType* const type = ComponentType::ByName(ClassOfEdge(source, destination));
    for (const auto& known : _uiTransitionBehaviours)
        if (known && &known->Type() == type && known->edge.From.empty() && !known->edge) return known.Get();
    return nullptr;
}

UITransitionBehaviour* UIParent::BehaviourOfEdge(const UINode& source, const UINode& destination) {
    // One instance may serve several edges of its class, so StartTransition sets it up anew for
    // each run.
    if (UITransitionBehaviour* known = FindBehaviourOfEdge(source, destination)) return known;
    const std::string name = ClassOfEdge(source, destination);
    if (name.empty()) return nullptr;
    const ComponentType* const type = ComponentType::ByName(name);
    auto* const made = type && type->make ? ComponentAs<UITransitionBehaviour>(Object().Add(*type)) : nullptr;
    if (made) {
        AddTransitionBehaviour(*made);
    } else {
        // The screen still moves on, since StartTransition accepts null and the transition then
        // completes without an edge to wait for.
        Log::Error(
            Format("{0} asks for the edge \"{1}\", and there is no such class", Object().Name(), name));
    }
    return made;
}

// Looks without making, so null may also mean that the edge has not run yet.
UITransitionBehaviour* UIParent::GetTransitionBehaviourOf(int32_t transitionId) const {
    const UITransition* const edge = _blueprint.GetTransitionFromId(transitionId);
    const UINode* const source = edge ? _blueprint.GetNodeFromId(edge->SourceNodeId) : nullptr;
    const UINode* const destination = edge ? _blueprint.GetNodeFromId(edge->DestinationNodeId) : nullptr;
    return source && destination ? FindBehaviourOfEdge(*source, *destination) : nullptr;
}

// The list is the caller's own, so RemoveNode can remove behaviours while it goes through it.
std::vector<UIBehaviour*> UIParent::GetUIBehaviours(int32_t nodeId) const {
    std::vector<UIBehaviour*> found;
    for (UIBehaviour* behaviour : _uiBehaviours)
        if (behaviour->ViewId() == nodeId) found.push_back(behaviour);
    return found;
}

std::vector<UIBehaviour*> UIParent::BehavioursOf(int32_t nodeId, bool tooStationary) const {
    std::vector<UIBehaviour*> found;
    if (tooStationary) {
        for (const UIViewNode* node : _blueprint.GetStationaryViewNodes())
            for (UIBehaviour* behaviour : GetUIBehaviours(node->Id)) found.push_back(behaviour);
    }
    for (UIBehaviour* behaviour : _uiBehaviours) {
        const bool isAskedFor = nodeId == NodeIdAsNoConditions || behaviour->ViewId() == nodeId;
        // The stationary ones may be asked for a second time here. With A on Base added before S
        // on a stationary node, asking without conditions gives S, A with the stationary ones
        // first, and A, S without.
        if (isAskedFor && std::ranges::find(found, behaviour) == found.end()) found.push_back(behaviour);
    }
    return found;
}

std::vector<UIBehaviour*> UIParent::EnabledBehaviours() const {
    // Filters a copy, so OnDisabled can end behaviours while it walks the result.
    std::vector<UIBehaviour*> found = _uiBehaviours;
    std::erase_if(found, [](const UIBehaviour* behaviour) { return !behaviour->IsEnable(); });
    return found;
}

}
