/*
 * Finds where on the camera rails a point belongs; each link between two nodes spans a band from a
 * near to a far edge. ApplyNodesChanged must run after the nodes are read or changed, since it
 * builds the order by x and the search tree that the lookups use; without a tree they treat the
 * rails as empty. SelectClosestSegment has SelectCandidateNode collect the bands at the point's x,
 * then picks the nearest. The candidate pool is shared by const calls, so two must not run at once
 * on one container.
 */
#include "world/camera/NodeContainer.h"

#include <algorithm>
#include <numeric>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"

namespace World {

using namespace Platform;
using namespace NodeUtility;

namespace {

// The point of the line from a to b at this coordinate, held at its ends.
glm::vec3 PointAt(int axis, const glm::vec3& a, const glm::vec3& b, float value) {
    // The end a must not lie beyond b on this axis. Equal ends return before the division, so a
    // width of 0 works. From x 2, y 0 to x 6, y 4, an x of 3 is a quarter of the way and gives a y
    // of 1.
    if (value <= a[axis]) return a;
    if (value >= b[axis]) return b;
    glm::vec3 point = Lerp(a, b, (value - a[axis]) / (b[axis] - a[axis]));
    point[axis] = value;
    return point;
}

struct Band {
    glm::vec3 Near, Far;
};

Band CalculateBoundsFromPosition(const RailNode& from, const RailNode& to, float x) {
    // PointAt needs the lower x first, and a link may run either way.
    const bool rightwards = from.position.x <= to.position.x;
    const RailNode &left = rightwards ? from : to, &right = rightwards ? to : from;
    return {PointAt(0, left.position, right.position, x), PointAt(0, left.FarEdge(), right.FarEdge(), x)};
}

}

glm::vec3 RailNode::SamplePosition(const glm::vec3& point) const {
    return PointAt(2, position, FarEdge(), point.z);
}

void RailNode::SetPathIndex(int index) { pathIndex = std::clamp(index, MainPathIndex, MaxPathNum); }

bool RailNode::HasNeighbor(int index) const {
    return index > InvalidNodeIndex && std::ranges::count(neighborNodeIndices, index) > 0;
}

void RailNode::AddNeighborNode(int index) {
    if (index > InvalidNodeIndex && !HasNeighbor(index)) neighborNodeIndices.push_back(index);
}

void RailNode::RemoveNeighborNode(int index) { std::erase(neighborNodeIndices, index); }

void RailNode::ReplaceNeighborNode(size_t entry, int index) {
    if (index > InvalidNodeIndex && entry < neighborNodeIndices.size()) neighborNodeIndices[entry] = index;
}

glm::vec3 CalculateClosestPositionOnLine(const RailNode& from, const RailNode& to, const glm::vec3& point) {
    const Band band = CalculateBoundsFromPosition(from, to, point.x);
    return PointAt(2, band.Near, band.Far, point.z);
}

void NodeContainer::ApplyNodesChanged() {
    for (RailNode& node : nodes) {
        // Bad links go first, because the searches follow links unchecked and GetNode throws on an
        // index out of range.
        std::erase_if(node.neighborNodeIndices, [&](int index) {
            if (index >= 0 && index < Count()) return false;
            Log::Error(Format("The camera rails have no node {0}", index));
            return true;
        });
    }
    _xAxisSortedNodeIndices.resize(nodes.size());
    std::iota(_xAxisSortedNodeIndices.begin(), _xAxisSortedNodeIndices.end(), 0);
    std::ranges::stable_sort(_xAxisSortedNodeIndices, {},
                             [&](int index) { return GetNode(index).position.x; });
    // SelectCandidateNode stops at this size, so the pool doesn't grow during a search.
    _candidateNodePool.reserve(2 * nodes.size());
    // Cleared before the early return, so that an empty container doesn't keep a tree of former
    // nodes.
    _nearestNodeSearchTree = nullptr;
    if (nodes.empty()) return;
    std::vector<std::vector<float>> positions;
    for (const int index : _xAxisSortedNodeIndices) {
        const glm::vec3& position = GetNode(index).position;
        positions.push_back({position.x, position.y, position.z});
    }
    using Tree = Foundation::KDTree<int>;
    _nearestNodeSearchTree = std::make_shared<Tree>(Tree::FromData(positions, _xAxisSortedNodeIndices));
}

bool NodeContainer::IsNodeConnectWithMultiplePath(int index) const {
    if (index < 0 || index >= Count()) return false;
    return std::ranges::any_of(GetNode(index).neighborNodeIndices, [&](int other) {
        return GetNode(other).pathIndex != GetNode(index).pathIndex;
    });
}

bool NodeContainer::CheckOutOfRails(float x) const {
    // Needs at least one node, as front and back do.
    return x < GetNode(_xAxisSortedNodeIndices.front()).position.x ||
           x > GetNode(_xAxisSortedNodeIndices.back()).position.x;
}

int NodeContainer::SelectClosestNode(const glm::vec3& position) const {
    if (!_nearestNodeSearchTree) return InvalidNodeIndex;
    const int first = _xAxisSortedNodeIndices.front(), last = _xAxisSortedNodeIndices.back();
    if (position.x < GetNode(first).position.x) return first;
    if (position.x > GetNode(last).position.x) return last;
    const auto* const nearest =
        _nearestNodeSearchTree->CalculateNearestNode(std::array{position.x, position.y, position.z});
    return nearest ? nearest->Value : InvalidNodeIndex;
}

void NodeContainer::SelectCandidateNode(const glm::vec3& position) const {
    _candidateNodePool.clear();
    const auto add = [&](int fromIndex, int toIndex) {
        if (_candidateNodePool.size() == 2 * nodes.size()) return;
        const RailNode &from = GetNode(fromIndex), &to = GetNode(toIndex);
        const Band band = CalculateBoundsFromPosition(from, to, position.x);
        _candidateNodePool.push_back({fromIndex, toIndex, GetPathIndex(from.pathIndex, to.pathIndex),
                                      CalculateClosestPositionOnLine(from, to, position),
                                      band.Near.z <= position.z && position.z <= band.Far.z});
    };
    for (const int fromIndex : _xAxisSortedNodeIndices) {
        const RailNode& from = GetNode(fromIndex);
        if (from.neighborNodeIndices.empty()) continue;
        // The nodes are in order of x, so no later one can begin a segment that holds this point.
        if (from.position.x > position.x) break;
        bool leadsOn = false;
        for (const int toIndex : from.neighborNodeIndices) {
            const RailNode& to = GetNode(toIndex);
            // A link is taken from its left node, so it isn't counted from both ends unless they
            // share an x. A one-way node can't be the right end, and from a one-way node the link
            // must stay on its path.
            if (to.position.x < from.position.x || to.oneWay ||
                (from.oneWay && from.pathIndex != to.pathIndex))
                continue;
            leadsOn = true;
            if (to.position.x >= position.x) add(fromIndex, toIndex);
        }
        // A node with no usable link to the right becomes a segment of its own, however far left
        // of the point it is.
        if (!leadsOn) add(fromIndex, fromIndex);
    }
}

RailSegment NodeContainer::SelectClosestSegment(const glm::vec3& position,
                                                const glm::vec3& roamOffset) const {
    if (!_nearestNodeSearchTree) return {.Closest = position};
    // The probe leaves out the roamed z, so roaming in depth can't switch branches; it only shifts
    // the place within the chosen one.
    const glm::vec3 roamed = position + roamOffset, probe{roamed.x, position.y, position.z};
    if (CheckOutOfRails(roamed.x)) {
        const int end = SelectClosestNode(roamed);
        return {end, end, GetNode(end).SamplePosition(roamed)};
    }
    SelectCandidateNode(probe);
    // With two or more bands around the point's z, the others drop out unless they are on the main
    // path. With one or none, all compete by distance.
    const bool all = std::ranges::count(_candidateNodePool, true, &CandidateNode::ContainPointInZAxis) < 2;
    const CandidateNode* best = nullptr;
    for (const CandidateNode& candidate : _candidateNodePool) {
        if (!all && !candidate.ContainPointInZAxis && candidate.PathIndex != MainPathIndex) continue;
        if (!best || glm::distance(candidate.Position, probe) < glm::distance(best->Position, probe))
            best = &candidate;
    }
    if (!best) return {.Closest = position};
    return {best->FromNodeIndex, best->ToNodeIndex,
            CalculateClosestPositionOnLine(GetNode(best->FromNodeIndex), GetNode(best->ToNodeIndex), roamed)};
}

glm::vec2 NodeContainer::CalculateZAxisRange(const RailSegment& segment) const {
    // Off the rails both ends are the same z, which leaves no room to roam.
    if (!segment) return glm::vec2(segment.Closest.z);
    // Halfway between near edges at z 0 and 4, with widths 2 and 6, the range is 2 to 6.
    const Band band =
        CalculateBoundsFromPosition(GetNode(segment.From), GetNode(segment.To), segment.Closest.x);
    return {band.Near.z, band.Far.z};
}

}
