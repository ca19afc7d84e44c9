#pragma once

#include <deque>

#include "features/quest/map/QuestMapLink.h"

namespace Tovanel::UI {

// Ready: opened by a clear of this very update.
ENUM(QuestMapGroupState, (Close, 0), (Open, 1), (Ready, 2));

using QuestMapNodes = std::vector<QuestMapNodeController*>;

struct QuestMapGroupModel {
    explicit QuestMapGroupModel(const Data::QuestMapLayoutTable::QuestMapLayoutGroup& group);

    int32_t GroupId;
    QuestMapRouteKind RouteKind;
    // Clearing one of these quests opens the group.
    std::vector<int32_t> ArrivalQuestIds, ArrivalMissionIds;
    std::vector<int32_t> GroupQuestIds;
};

// A route of the map, whose nodes are not there until it opens.
class QuestMapGroupController {
  public:
    QuestMapGroupController(QuestMapGroupModel model, QuestMapGraph& map);

    void UpdateState(const QuestMapGraph& map, const QuestMapNodes& firstCleared);
    bool IsOpen() const { return _state != QuestMapGroupState::Close; }
    bool IsReleaseTrigger() const { return _state == QuestMapGroupState::Ready; }
    // It has opened while the map was open.
    bool IsReleased() const { return _isReleased; }

    const QuestMapGroupModel Model;
    QuestMapNodes NodeControllers;
    std::vector<QuestMapLinkController*> LinkControllers;

  private:
    bool CheckReleased(const QuestMapGraph& map) const;
    bool CheckReleaseTrigger(const QuestMapGraph& map, const QuestMapNodes& firstCleared) const;
    bool IsArrival(const QuestMapNodeController& node) const;

    QuestMapGroupState _state = QuestMapGroupState::Close;
    bool _isReleased = false;
};

// The nodes, roads and routes of one map, and their states. It draws nothing.
class QuestMapGraph {
  public:
    using Records = std::vector<World::QuestRecord>;

    // All begin hidden. The records tell which quests were drawn.
    QuestMapGraph(const QuestMapLayout& layout, const std::vector<QuestRow>& quests, const Records& records);
    QuestMapGraph(const QuestMapGraph&) = delete;

    // Nodes that nothing concerns keep their state.
    void UpdateNodeState(const Records& records, const std::vector<int32_t>& firstClearedQuestIds);

    // The first of that quest, or null.
    QuestMapNodeController* FindNodeController(int32_t masterQuestId) const;
    QuestMapNodes NodesIn(QuestMapNodeState state) const;
    bool AnyFirstClearedNode() const { return !NodesIn(QuestMapNodeState::FirstCleared).empty(); }
    bool AnyContainRandomQuest() const;
    // The part of its quests that is cleared; 0 where it has none.
    float AchievementRate() const;
    // Around the nodes that are shown.
    Rect CalculateViewBounds() const;
    // Where the player is led after each first clear.
    QuestMapNodes FocusNodes() const;

    QuestMapNodes Nodes;
    std::deque<QuestMapLinkController> Links;
    std::deque<QuestMapGroupController> Groups;
    QuestMapNodeController *StartNodeController = nullptr, *GoalNodeController = nullptr;

  private:
    void AddNode(const QuestMapNodeModel::LayoutNode& row, const std::vector<QuestRow>& quests,
                 const Records& records);
    void Connect(QuestMapNodeController& node, const QuestMapLayout& layout);

    std::deque<QuestMapNodeController> _ownedNodes;
};

}
