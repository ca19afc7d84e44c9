#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/UIWindowExitResult.h"
#include "ui/framework/graph/Door.h"

namespace Tovanel::UI {

struct UINode {
    virtual ~UINode() = default;
    virtual bool IsStationary() const { return false; }

    int32_t Id = 0;
    std::string Name;
    // In a drawing of the graph.
    glm::vec2 Position{0, 0};
};

// A state of the screen; a stationary one lasts as long as the screen does.
struct UIViewNode : UINode {
    bool IsStationary() const override { return Stationary; }

    bool Stationary = false;
};

// The state in which a window is open above the screen.
struct SubWindowNode : UINode {
    UI::Door Door;
    // The view node from which it was last entered.
    int32_t OpenerId = 0;
    // What its window gave back when it last closed.
    ExitResultPtr CurrentExitResult;
};

// Reaching it closes the window.
struct ExitNode : UINode {};

struct UITransition {
    int32_t Id = 0;
    std::string Name;
    int32_t SourceNodeId = 0, DestinationNodeId = 0;
};

// The graph of one screen: its nodes and the edges between them. Lookups give the first that fits, or null.
class UIBlueprint {
  public:
    static constexpr int32_t BaseViewNodeId = 0, ExitNodeId = -1;

    template <class T>
    using List = std::vector<std::unique_ptr<T>>;

    std::string WindowName;

    UINode* GetNodeFromId(int32_t id) const;
    UIViewNode* GetViewNodeFromId(int32_t id) const;
    SubWindowNode* GetSubWindowNodeFromId(int32_t id) const;
    UINode* GetNodeFromName(std::string_view name) const;
    UIViewNode* GetBaseViewNode() const { return GetViewNodeFromId(BaseViewNodeId); }
    ExitNode* GetExitNode() const { return _exitNode.get(); }
    bool ContainViewNode(int32_t id) const { return GetViewNodeFromId(id); }
    std::vector<UIViewNode*> GetStationaryViewNodes() const;
    const List<UIViewNode>& GetViewNodes() const { return _viewNodes; }
    const List<SubWindowNode>& GetSubWindowNodes() const { return _subWindowNodes; }

    const List<UITransition>& GetTransitions() const { return _transitions; }
    UITransition* GetTransitionFromId(int32_t id) const;
    UITransition* GetTransition(int32_t sourceNodeId, int32_t destinationNodeId) const;
    // Nothing uses it yet.
    std::vector<UITransition*> GetTransitionsOf(int32_t sourceNodeId) const;
    // With the node at either end.
    std::vector<UITransition*> GetTransitionContains(int32_t nodeId) const;

    // Each only where the graph has none yet.
    void AddBaseNodeView();
    void AddExitNode();
    UIViewNode& AddViewNode(const glm::vec2& position = {});
    UIViewNode& AddStationaryViewNode(const glm::vec2& position = {});
    SubWindowNode& AddSubWindowNode(const glm::vec2& position = {});
    // The edge that is there already, or a new one; none from a node to itself.
    UITransition* AddTransition(int32_t sourceNodeId, int32_t destinationNodeId);

    // A name that another node has gets the node's id behind it.
    void ChangeNodeName(int32_t nodeId, std::string_view newName);
    // Nothing uses it yet.
    void SetNodePosition(int32_t nodeId, const glm::vec2& position);

    // The edges of a node stay, and so does the base view.
    void RemoveViewNode(int32_t nodeId);
    void RemoveSubWindowNode(int32_t nodeId);
    void RemoveTransition(int32_t transitionId);
    // Nothing uses it yet.
    void RemoveAllTransitionContains(int32_t nodeId);

  private:
    template <class Node>
    std::unique_ptr<Node> MakeNode(int32_t id, std::string_view name, const glm::vec2& position) const;
    int32_t NewNodeId() const;
    std::string MakeUniqueNodeName(std::string_view nodeName, int32_t nodeId) const;
    void NameAfterItsEnds(UITransition& transition) const;

    std::unique_ptr<ExitNode> _exitNode;
    List<SubWindowNode> _subWindowNodes;
    List<UITransition> _transitions;
    List<UIViewNode> _viewNodes;
};

}
