/*
 * Holds a screen's graph of views, doors, an optional exit and directed edges, and searches it by
 * linear scans. The lists own their elements and lookups hand out plain pointers, which survive
 * growth of a list but not the removal of their element. Nodes and edges are tied by id alone, so
 * removing a node can leave edges with an end that is no longer found. An edge's name is built
 * from the names of its ends, when it is added and again when one of them is renamed through
 * ChangeNodeName.
 */
#include "ui/framework/graph/UIBlueprint.h"

#include <random>

namespace Tovanel::UI {

namespace {

template <class T, class Fits>
T* First(const UIBlueprint::List<T>& list, const Fits& fits) {
    for (const auto& each : list)
        if (fits(*each)) return each.get();
    return nullptr;
}

template <class T, class Fits>
std::vector<T*> Every(const UIBlueprint::List<T>& list, const Fits& fits) {
    std::vector<T*> found;
    for (const auto& each : list)
        if (fits(*each)) found.push_back(each.get());
    return found;
}

template <class T, class Fits>
void Remove(UIBlueprint::List<T>& list, const Fits& fits) {
    std::erase_if(list, [&](const auto& each) { return fits(*each); });
}

// Captures the id by value, so the test can outlive this call. It fits nodes and edges alike.
auto WithId(int32_t id) {
    return [id](const auto& each) { return each.Id == id; };
}

auto Touching(int32_t nodeId) {
    return [nodeId](const UITransition& edge) {
        return edge.SourceNodeId == nodeId || edge.DestinationNodeId == nodeId;
    };
}

// Always above 0.
template <class IsTaken>
int32_t DrawId(size_t seed, const IsTaken& isTaken) {
    // Seeded with a count, so the same edits give the same ids. The generator yields 1 to
    // 2147483646, which fits int32_t and can't meet the base view's 0 or the exit's -1. Seeds 0
    // and 1 both start with 48271, so the second edge of a graph finds that taken and gets
    // 182605794.
    std::minstd_rand draw{uint32_t(seed)};
    for (;;)
        if (const auto id = int32_t(draw()); !isTaken(id)) return id;
}

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    // In "  a b " the first other character is at 2 and the last at 4, so 4 + 1 - 2 = 3 characters
    // remain: "a b". Text of blanks alone becomes empty.
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

}

std::string Door::Name() const {
    if (!name.empty()) return name;
    const std::string& address = windowTemplate ? windowTemplate.Address() : window;
    // "ui/shop/Offer" gives "Offer". Without a slash rfind returns npos, and npos + 1 wraps to 0,
    // which keeps the whole address.
    return address.substr(address.rfind('/') + 1);
}

// Views come first, then doors, then the exit, which is null until AddExitNode has made it.
UINode* UIBlueprint::GetNodeFromId(int32_t id) const {
    if (UINode* view = GetViewNodeFromId(id)) return view;
    if (UINode* subWindow = GetSubWindowNodeFromId(id)) return subWindow;
    return id == ExitNodeId ? _exitNode.get() : nullptr;
}

UIViewNode* UIBlueprint::GetViewNodeFromId(int32_t id) const { return First(_viewNodes, WithId(id)); }

SubWindowNode* UIBlueprint::GetSubWindowNodeFromId(int32_t id) const {
    return First(_subWindowNodes, WithId(id));
}

// Exact match, in the same order as by id: where a view and the exit share a name, the view is
// found.
UINode* UIBlueprint::GetNodeFromName(std::string_view name) const {
    const auto isNamed = [name](const UINode& node) { return node.Name == name; };
    if (UINode* view = First(_viewNodes, isNamed)) return view;
    if (UINode* subWindow = First(_subWindowNodes, isNamed)) return subWindow;
    return _exitNode && isNamed(*_exitNode) ? _exitNode.get() : nullptr;
}

std::vector<UIViewNode*> UIBlueprint::GetStationaryViewNodes() const {
    return Every(_viewNodes, [](const UIViewNode& node) { return node.Stationary; });
}

UITransition* UIBlueprint::GetTransitionFromId(int32_t id) const { return First(_transitions, WithId(id)); }

// Direction counts: an edge from 3 to 5 is not found as one from 5 to 3.
UITransition* UIBlueprint::GetTransition(int32_t sourceNodeId, int32_t destinationNodeId) const {
    return First(_transitions, [&](const UITransition& edge) {
        return edge.SourceNodeId == sourceNodeId && edge.DestinationNodeId == destinationNodeId;
    });
}

std::vector<UITransition*> UIBlueprint::GetTransitionsOf(int32_t sourceNodeId) const {
    return Every(_transitions, [&](const UITransition& edge) { return edge.SourceNodeId == sourceNodeId; });
}

std::vector<UITransition*> UIBlueprint::GetTransitionContains(int32_t nodeId) const {
    return Every(_transitions, Touching(nodeId));
}

// Only makes the node; the caller puts it in its list. The id has to be drawn before, since a name
// that is taken gets it as a suffix.
template <class Node>
std::unique_ptr<Node> UIBlueprint::MakeNode(int32_t id, std::string_view name,
                                            const glm::vec2& position) const {
    auto node = std::make_unique<Node>();
    node->Id = id;
    node->Name = MakeUniqueNodeName(name, id);
    node->Position = position;
    return node;
}

void UIBlueprint::AddBaseNodeView() {
    if (!GetBaseViewNode()) _viewNodes.push_back(MakeNode<UIViewNode>(BaseViewNodeId, "Base View", {0, 0}));
}

void UIBlueprint::AddExitNode() {
    if (!_exitNode) _exitNode = MakeNode<ExitNode>(ExitNodeId, "Exit", {-200, 0});
}

UIViewNode& UIBlueprint::AddViewNode(const glm::vec2& position) {
    return *_viewNodes.emplace_back(MakeNode<UIViewNode>(NewNodeId(), "New View", position));
}

UIViewNode& UIBlueprint::AddStationaryViewNode(const glm::vec2& position) {
    UIViewNode& node =
        *_viewNodes.emplace_back(MakeNode<UIViewNode>(NewNodeId(), "New Stationary View", position));
    node.Stationary = true;
    return node;
}

SubWindowNode& UIBlueprint::AddSubWindowNode(const glm::vec2& position) {
    return *_subWindowNodes.emplace_back(MakeNode<SubWindowNode>(NewNodeId(), "New SubWindow", position));
}

UITransition* UIBlueprint::AddTransition(int32_t sourceNodeId, int32_t destinationNodeId) {
    if (sourceNodeId == destinationNodeId) return nullptr;
    if (UITransition* known = GetTransition(sourceNodeId, destinationNodeId)) return known;
    // Edge ids are checked against edges only, so an edge and a node may have the same id.
    const int32_t id = DrawId(_transitions.size(), [&](int32_t drawn) { return GetTransitionFromId(drawn); });
    UITransition& edge =
        *_transitions.emplace_back(new UITransition{id, {}, sourceNodeId, destinationNodeId});
    NameAfterItsEnds(edge);
    return &edge;
}

void UIBlueprint::ChangeNodeName(int32_t nodeId, std::string_view newName) {
    UINode* const node = GetNodeFromId(nodeId);
    if (!node) return;
    node->Name = MakeUniqueNodeName(newName, nodeId);
    // Edge names contain the names of both ends, so those that touch this node are built anew.
    for (UITransition* edge : GetTransitionContains(nodeId)) NameAfterItsEnds(*edge);
}

void UIBlueprint::SetNodePosition(int32_t nodeId, const glm::vec2& position) {
    if (UINode* node = GetNodeFromId(nodeId)) node->Position = position;
}

void UIBlueprint::RemoveViewNode(int32_t nodeId) {
    // Callers dereference GetBaseViewNode without a check and use it as their last resort, so this
    // node must stay.
    if (nodeId != BaseViewNodeId) Remove(_viewNodes, WithId(nodeId));
}

void UIBlueprint::RemoveSubWindowNode(int32_t nodeId) { Remove(_subWindowNodes, WithId(nodeId)); }

void UIBlueprint::RemoveTransition(int32_t transitionId) { Remove(_transitions, WithId(transitionId)); }

void UIBlueprint::RemoveAllTransitionContains(int32_t nodeId) { Remove(_transitions, Touching(nodeId)); }

int32_t UIBlueprint::NewNodeId() const {
    // The seed counts views only, so doors added in a row start from the same draw. The check
    // against all nodes steps past the ids already taken.
    return DrawId(_viewNodes.size(), [&](int32_t drawn) { return GetNodeFromId(drawn); });
}

// The node itself is left out of the search, so giving it the name it already has changes nothing.
// If another node is called "Shop", naming node 48271 "Shop " trims it and gives "Shop 48271".
std::string UIBlueprint::MakeUniqueNodeName(std::string_view nodeName, int32_t nodeId) const {
    const std::string name(Trimmed(nodeName));
    const auto hasIt = [&](const UINode& other) { return other.Id != nodeId && other.Name == name; };
    const bool isTaken = First(_viewNodes, hasIt) || First(_subWindowNodes, hasIt);
    return isTaken ? name + ' ' + std::to_string(nodeId) : name;
}

void UIBlueprint::NameAfterItsEnds(UITransition& transition) const {
    const auto nameOf = [&](int32_t id) {
        const UINode* const node = GetNodeFromId(id);
        // An end that is not in the graph counts as an empty name, so an edge to "List" whose
        // source is gone becomes "->List".
        return node ? node->Name : "";
    };
    transition.Name = nameOf(transition.SourceNodeId) + "->" + nameOf(transition.DestinationNodeId);
}

}
