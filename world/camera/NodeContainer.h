#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>
#include <vector>

#include "foundation/collections/KDTree.h"
#include "platform/core/Fields.h"

namespace World {

namespace NodeUtility {

constexpr int InvalidNodeIndex = -1;
constexpr int MainPathIndex = 0;
constexpr int MaxPathNum = 40;

// The path of a segment: a branch begins at its first node off the main path.
constexpr int GetPathIndex(int from, int to) { return from == MainPathIndex ? to : from; }

}

// A point on the near edge of the band in which the camera may stand.
struct RailNode {
    glm::vec3 position{0};
    float width = 0;  // from the near edge to the far one, towards +z
    float slope = 0;  // how much higher the far edge is
    int32_t pathIndex = NodeUtility::MainPathIndex;
    bool oneWay = false;
    std::vector<int32_t> neighborNodeIndices;
    FIELDS(position, width, slope, pathIndex, oneWay, neighborNodeIndices);

    glm::vec3 FarEdge() const { return position + glm::vec3(0, slope, width); }
    glm::vec3 SamplePosition(const glm::vec3& point) const;

    bool HasNeighbor(int index) const;
    // Nothing uses these yet.
    void SetPathIndex(int index);
    void AddNeighborNode(int index);
    void RemoveNeighborNode(int index);
    void ReplaceNeighborNode(size_t entry, int index);
};

// The place in the band between two nodes that has the point's x and z, as far as the band allows.
glm::vec3 CalculateClosestPositionOnLine(const RailNode& from, const RailNode& to, const glm::vec3& point);

// Where a point lands on the rails: between these two nodes, or nowhere and unchanged.
struct RailSegment {
    int From = NodeUtility::InvalidNodeIndex, To = NodeUtility::InvalidNodeIndex;
    glm::vec3 Closest{0};
    explicit operator bool() const { return From != NodeUtility::InvalidNodeIndex; }
};

// The graph of an area's camera rails.
class NodeContainer {
  public:
    std::vector<RailNode> nodes;
    FIELDS(nodes);

    // After the nodes were read or changed. Links to nodes that don't exist are logged and dropped.
    void ApplyNodesChanged();

    int Count() const { return int(nodes.size()); }
    const RailNode& GetNode(int index) const { return nodes.at(size_t(index)); }
    // Nothing uses it yet.
    bool IsNodeConnectWithMultiplePath(int index) const;

    int SelectClosestNode(const glm::vec3& position) const;
    // The roam offset's x chooses the segment, all of it the place in it.
    RailSegment SelectClosestSegment(const glm::vec3& position, const glm::vec3& roamOffset = {}) const;
    // The least and the greatest z of the band there.
    glm::vec2 CalculateZAxisRange(const RailSegment& segment) const;

  private:
    struct CandidateNode {
        int FromNodeIndex, ToNodeIndex, PathIndex;
        glm::vec3 Position;
        bool ContainPointInZAxis;
    };

    bool CheckOutOfRails(float x) const;
    void SelectCandidateNode(const glm::vec3& position) const;

    std::vector<int> _xAxisSortedNodeIndices;
    std::shared_ptr<const Foundation::KDTree<int>> _nearestNodeSearchTree;
    // Kept, so that a frame allocates nothing.
    mutable std::vector<CandidateNode> _candidateNodePool;
};

}
