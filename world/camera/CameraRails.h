#pragma once

#include <array>
#include <span>

#include "foundation/collections/PriorityQueue.h"
#include "platform/scene/Component.h"
#include "world/camera/NodeContainer.h"

namespace World {

struct PositionOnRail {
    glm::vec3 Position{0};
    glm::vec2 ZAxisRange{0};
};

// Where in the present area the field camera may stand. A service; all places are the world's.
class ICameraRails {
  public:
    virtual PositionOnRail CalculatePositionOnRail(const glm::vec3& position,
                                                   const glm::vec3& roamOffset = {}) const = 0;

    // The movable path is the one chain of segments along which a drag moves the camera. It leads through
    // the position, and at branches towards the destination.
    virtual void CalculateMovablePath(const glm::vec3& position) = 0;
    virtual void CalculateMovablePath(const glm::vec3& position, const glm::vec3& destination) = 0;
    virtual bool IsMovablePathContainPosition(const glm::vec3& position) const = 0;
    virtual glm::vec3 CalculatePositionOnMovableRail(const glm::vec3& position) const = 0;

  protected:
    ~ICameraRails() = default;
};

// Finds a way from one node to another, over links of either direction.
class PathSelector {
  public:
    // Without a way the former one stays.
    bool SelectPath(const NodeContainer& nodes, int start, int goal);
    const std::vector<int>& SelectedPath() const { return _selectedPath; }
    // Nothing uses it yet.
    void Clear() { _lastSelected = {-1, -1}; }

  private:
    struct PriorityNodeIndex {
        int nodeIndex;
        float Priority;
        bool operator<(const PriorityNodeIndex& other) const { return Priority < other.Priority; }
    };

    std::vector<int> _selectedPath, _cameFromNodeIndices;
    Foundation::PriorityQueue<PriorityNodeIndex> _searchNodeIndices;
    std::array<int, 2> _lastSelected{-1, -1};
};

class MovablePath {
  public:
    // Does nothing when asked for the same segments again.
    void CalculateMovablePath(const NodeContainer& nodes, const RailSegment& current,
                              const RailSegment& destination, std::span<const int> selectedPath);
    // From left to right.
    const std::vector<int>& NodeIndices() const { return _nodeIndices; }
    bool Contains(int nodeIndex) const;
    // Nothing uses these yet.
    const std::vector<int>& PathIndices() const { return _pathIndices; }
    void Clear() { _lastSelected = {-1, -1, -1, -1}; }

  private:
    void Extend(const NodeContainer& nodes, int from, float direction, std::span<const int> selectedPath);
    void Append(const NodeContainer& nodes, int index);

    std::vector<int> _nodeIndices, _pathIndices;
    std::array<int, 4> _lastSelected{-1, -1, -1, -1};
};

// The rails of an area; the service while it is switched on.
class CameraRails final : public Platform::Component, public ICameraRails {
  public:
    NodeContainer nodeContainer;
    FIELDS(nodeContainer);

    PositionOnRail CalculatePositionOnRail(const glm::vec3& position,
                                           const glm::vec3& roamOffset = {}) const override;
    void CalculateMovablePath(const glm::vec3& position) override;
    void CalculateMovablePath(const glm::vec3& position, const glm::vec3& destination) override;
    bool IsMovablePathContainPosition(const glm::vec3& position) const override;
    glm::vec3 CalculatePositionOnMovableRail(const glm::vec3& position) const override;

    void OnCreated() override { nodeContainer.ApplyNodesChanged(); }
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    PathSelector _pathSelector;
    MovablePath _movablePath;
    bool _registered = false;
};

}
