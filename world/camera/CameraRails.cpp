/*
 * Finds the part of a net of rail nodes that the camera may move along and places positions on it.
 * PathSelector looks for a way between two nodes. MovablePath grows a chain of nodes from the
 * current segment, follows that way at branches and sorts the chain by x. CameraRails finds the
 * segments closest to given positions and feeds both. One of its CalculateMovablePath methods has
 * to run before IsMovablePathContainPosition and CalculatePositionOnMovableRail, which read the
 * chain that it left.
 */
#include "world/camera/CameraRails.h"

#include <algorithm>
#include <limits>

#include "foundation/ServiceRegistry.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"

namespace World {

using namespace Platform;
using namespace NodeUtility;
using Foundation::ServiceRegistry;

COMPONENT(CameraRails);

bool PathSelector::SelectPath(const NodeContainer& nodes, int start, int goal) {
    if (start == InvalidNodeIndex || goal == InvalidNodeIndex) return false;
    // The last way found is reused for the same two nodes, which relies on the net staying as it
    // is.
    if (_lastSelected == std::array{start, goal}) return true;
    _cameFromNodeIndices.assign(size_t(nodes.Count()), InvalidNodeIndex);
    _searchNodeIndices.Clear();
    _searchNodeIndices.Enqueue({start, std::numeric_limits<float>::max()});
    for (int current; (current = _searchNodeIndices.Dequeue().nodeIndex) != goal;) {
        for (const int next : nodes.GetNode(current).neighborNodeIndices) {
            // The start is passed over because its entry has to stay InvalidNodeIndex: that ends
            // the walk back below, which would otherwise run in a circle. Other nodes are entered
            // once, from the node that reached them first.
            if (next == start || _cameFromNodeIndices[size_t(next)] != InvalidNodeIndex) continue;
            _cameFromNodeIndices[size_t(next)] = current;
            // The queue gets the straight distance to the goal, not the length of the way so far,
            // so the way found need not be the shortest.
            _searchNodeIndices.Enqueue(
                {next, glm::distance(nodes.GetNode(goal).position, nodes.GetNode(next).position)});
        }
        // Asked before the loop takes the next entry, so Dequeue does not meet an empty queue.
        // Nothing left means that the goal cannot be reached.
        if (_searchNodeIndices.Count() == 0) return false;
    }
    _selectedPath.clear();
    // Walks back from the goal: with 7 reached from 4 and 4 from 2, it gathers 7, 4, 2, which is
    // then turned into 2, 4, 7.
    for (int at = goal; at != InvalidNodeIndex; at = _cameFromNodeIndices[size_t(at)])
        _selectedPath.push_back(at);
    std::ranges::reverse(_selectedPath);
    _lastSelected = {start, goal};
    return true;
}

void MovablePath::CalculateMovablePath(const NodeContainer& nodes, const RailSegment& current,
                                       const RailSegment& destination, std::span<const int> selectedPath) {
    const std::array asked{current.From, current.To, destination.From, destination.To};
    // An invalid segment or the same question as before leaves the former chain in place.
    if (!current || !destination || asked == _lastSelected) return;
    _lastSelected = asked;
    _nodeIndices.clear();
    _pathIndices.clear();
    if (!nodes.GetNode(current.From).neighborNodeIndices.empty()) {
        // The chain grows from To towards larger x and from From towards smaller x.
        Extend(nodes, current.To, 1, selectedPath);
        Extend(nodes, current.From, -1, selectedPath);
    }
    Append(nodes, current.From);
    Append(nodes, current.To);
    // Nodes were appended in no useful order, and CalculatePositionOnMovableRail needs them by
    // rising x.
    std::ranges::sort(_nodeIndices, {}, [&](int index) { return nodes.GetNode(index).position.x; });
}

bool MovablePath::Contains(int nodeIndex) const { return std::ranges::count(_nodeIndices, nodeIndex) > 0; }

// A branch is decided by the selected path, else by the smallest path index.
void MovablePath::Extend(const NodeContainer& nodes, int from, float direction,
                         std::span<const int> selectedPath) {
    const RailNode& node = nodes.GetNode(from);
    int only = InvalidNodeIndex, lowest = InvalidNodeIndex, lowestPath = MaxPathNum, count = 0;
    for (const int index : node.neighborNodeIndices) {
        const RailNode& neighbor = nodes.GetNode(index);
        // Just neighbours that lie strictly in the direction count: from x 10 with direction -1,
        // one at 6 gives -4 * -1 = 4 and passes. As x moves on with each step, the recursion comes
        // to an end.
        if (Contains(index) || (neighbor.position.x - node.position.x) * direction <= 0) continue;
        only = index;
        if (std::ranges::count(selectedPath, index) > 0) {
            // Makes the neighbour on the selected path count as the sole one, whatever was counted
            // before it.
            count = 1;
            break;
        }
        ++count;
        if (neighbor.pathIndex >= lowestPath) continue;
        lowest = index;
        lowestPath = neighbor.pathIndex;
    }
    // A sole neighbour is taken whatever its path index. Of two with path indices 3 and 1, neither
    // of them selected, the one with 1 is taken.
    const int next = count == 1 ? only : lowest;
    if (next == InvalidNodeIndex) return;
    Extend(nodes, next, direction, selectedPath);
    Append(nodes, next);
}

void MovablePath::Append(const NodeContainer& nodes, int index) {
    _nodeIndices.push_back(index);
    const int path = nodes.GetNode(index).pathIndex;
    if (std::ranges::count(_pathIndices, path) == 0) _pathIndices.push_back(path);
}

PositionOnRail CameraRails::CalculatePositionOnRail(const glm::vec3& position,
                                                    const glm::vec3& roamOffset) const {
    const RailSegment segment = nodeContainer.SelectClosestSegment(position, roamOffset);
    return {segment.Closest, nodeContainer.CalculateZAxisRange(segment)};
}

void CameraRails::CalculateMovablePath(const glm::vec3& position) {
    const RailSegment here = nodeContainer.SelectClosestSegment(position);
    // The same segment stands for both ends and no path is given, so branches go by the smallest
    // path index.
    _movablePath.CalculateMovablePath(nodeContainer, here, here, {});
}

void CameraRails::CalculateMovablePath(const glm::vec3& position, const glm::vec3& destination) {
    const RailSegment here = nodeContainer.SelectClosestSegment(position);
    const RailSegment there = nodeContainer.SelectClosestSegment(destination);
    _pathSelector.SelectPath(nodeContainer, here.From, there.To);
    _movablePath.CalculateMovablePath(nodeContainer, here, there, _pathSelector.SelectedPath());
}

bool CameraRails::IsMovablePathContainPosition(const glm::vec3& position) const {
    const RailSegment segment = nodeContainer.SelectClosestSegment(position);
    // Both ends must be in the chain, since a side branch can share one node with it.
    return _movablePath.Contains(segment.From) && _movablePath.Contains(segment.To);
}

glm::vec3 CameraRails::CalculatePositionOnMovableRail(const glm::vec3& position) const {
    const std::vector<int>& chain = _movablePath.NodeIndices();
    if (chain.empty()) return glm::vec3(0);
    const RailNode* from = &nodeContainer.GetNode(chain.front());
    // Before the first node and past the last one there is no segment, so the end node itself
    // gives the position.
    if (position.x <= from->position.x) return from->SamplePosition(position);
    for (const int index : chain) {
        const RailNode& to = nodeContainer.GetNode(index);
        // The first node not left of the position closes the segment: with nodes at x 0, 10 and
        // 25, a position at 12 falls between 10 and 25. The first round meets the front node
        // itself and passes on, because the position lies to its right.
        if (position.x <= to.position.x) return CalculateClosestPositionOnLine(*from, to, position);
        from = &to;
    }
    return from->SamplePosition(position);
}

void CameraRails::OnEnabled() {
    // Rails without nodes are not registered, and _registered stays false, so OnDisabled leaves
    // the service alone.
    if (nodeContainer.Count() == 0) return Log::Error(Object().Path() + " has camera rails without nodes");
    ServiceRegistry::RegisterService<ICameraRails>(this);
    _registered = true;
}

void CameraRails::OnDisabled() {
    // Those of the next area may have taken the place of rails that are ending.
    if (std::exchange(_registered, false) && ServiceRegistry::GetService<ICameraRails>() == this)
        ServiceRegistry::UnregisterService<ICameraRails>();
}

}
