/*
 * Builds the graph of a quest map from its layout and derives the states of nodes and groups from
 * the player's records. The constructor makes all nodes, then connects them, then forms the
 * groups, since each step looks up what the one before has made. UpdateNodeState likewise goes
 * from records to nodes, then groups, then the nodes inside open groups, and updates the links
 * last. The remaining methods answer questions about the nodes and their current states.
 */
#include "features/quest/map/QuestMapGraph.h"

#include "data/masterdata/MasterIdUtility.h"
#include "platform/core/Log.h"

namespace Tovanel::UI {

namespace {

using Node = QuestMapNodeController;
using State = QuestMapNodeState;
using World::QuestRecord;

// A first clear that nothing follows on the servers is of a quest that has been drawn anew.
bool CheckRandomReset(const Node& node, const QuestMapGraph::Records& records) {
    // A node that leads nowhere has to be ruled out first: none_of is true for an empty list, and
    // the last quest of a map would always look drawn anew.
    return !node.NextNodeControllers.empty() &&
           std::ranges::none_of(node.NextNodeControllers, [&](const Node* next) {
               return FirstWith(records, &QuestRecord::MasterQuestId, next->QuestId()) != nullptr;
           });
}

// Where the tale goes on: by the main route, if there is one.
Node* After(const Node& node) {
    const QuestMapNodes& next = node.NextNodeControllers;
    // Also guards the min below, which needs at least one element. Without a main route the lowest
    // quest id wins, so 12 comes before 15.
    if (next.empty()) return nullptr;
    auto* const main = FirstWith(next, &Node::RouteKind, QuestMapRouteKind::Main);
    return main ? *main : std::ranges::min(next, {}, &Node::QuestId);
}

// One road has just opened to it, and none was open before.
bool CheckFirstClear(const QuestMapNodes& previous) {
    // Two roads that are first cleared in the same update give false, and the node is then Open
    // without passing through Opening.
    return std::ranges::count(previous, State::Cleared, &Node::State) == 0 &&
           std::ranges::count(previous, State::FirstCleared, &Node::State) == 1;
}

// Of a node that is not cleared, in a group that is open.
State ReachedState(const Node& node) {
    if (node.IsStart()) return State::Open;
    // Predecessors are read in order and the first that settles the matter returns. If none does,
    // the node stays Close, or Unlock if a first clear was met on the way.
    State candidate = State::Close;
    for (const Node* previous : node.PreviousNodeControllers) {
        if (previous->IsFirstCleared()) {
            if (!node.IsLockType())
                return CheckFirstClear(node.PreviousNodeControllers) ? State::Opening : State::Open;
            // Not final for a lock: a predecessor further on may still make it Open.
            candidate = State::Unlock;
        } else if (previous->IsStart() ? node.State == State::Open : previous->IsCleared()) {
            // Behind a start node the node's own state decides: it has to be Open already, as a
            // released record makes it. Behind other nodes a cleared predecessor is enough.
            return State::Open;
        } else if (previous->Model.LottedQuestID > 0 && node.State == State::Open) {
            return State::Open;  // and stays so when another quest is drawn before it
        }
    }
    return candidate;
}

}

QuestMapGroupModel::QuestMapGroupModel(const Data::QuestMapLayoutTable::QuestMapLayoutGroup& group)
    : GroupId(group.GroupId),
      RouteKind(group.RouteKind),
      ArrivalQuestIds(group.ArrivalQuestIds),
      ArrivalMissionIds(group.ArrivalMissionIds) {
    for (const auto& node : group.Nodes) GroupQuestIds.push_back(node.QuestId);
}

QuestMapGroupController::QuestMapGroupController(QuestMapGroupModel model, QuestMapGraph& map)
    : Model(std::move(model)) {
    for (const int32_t questId : Model.GroupQuestIds) {
        for (Node* node : map.Nodes) {
            if (node->QuestId() != questId) continue;
            // The node keeps this address, so a group must stay where it was built. Should two
            // groups list the same quest, both hold the node but the one built last owns it.
            node->OwnerGroup = this;
            NodeControllers.push_back(node);
        }
    }
    for (QuestMapLinkController& link : map.Links)
        if (link.IsInGroup(*this)) LinkControllers.push_back(&link);
}

bool QuestMapGroupController::IsArrival(const Node& node) const {
    return std::ranges::count(Model.ArrivalQuestIds, node.QuestId()) > 0;
}

bool QuestMapGroupController::CheckReleased(const QuestMapGraph& map) const {
    // A group without arrival quests is open from the start; for others one cleared arrival is
    // enough.
    return Model.ArrivalQuestIds.empty() || std::ranges::any_of(map.Nodes, [&](const Node* node) {
               return IsArrival(*node) && node->IsCleared();
           });
}

// True only for the update that opens the group. With arrivals 3 and 5, a first clear of 5 opens
// it if 3 has not been cleared; if 3 was cleared earlier the group was open already, and the
// answer is false.
bool QuestMapGroupController::CheckReleaseTrigger(const QuestMapGraph& map,
                                                  const QuestMapNodes& firstCleared) const {
    const auto openedItEarlier = [&](const Node* node) {
        return IsArrival(*node) && node->IsCleared() &&
               std::ranges::count(firstCleared, node->QuestId(), &Node::QuestId) == 0;
    };
    return std::ranges::any_of(firstCleared, [&](const Node* node) { return IsArrival(*node); }) &&
           std::ranges::none_of(map.Nodes, openedItEarlier) && CheckReleased(map);
}

void QuestMapGroupController::UpdateState(const QuestMapGraph& map, const QuestMapNodes& firstCleared) {
    // _isReleased lets Ready last for a single update: the next call takes the other branch, which
    // gives Open as long as an arrival is cleared.
    if (!_isReleased && CheckReleaseTrigger(map, firstCleared)) {
        _isReleased = true;
        _state = QuestMapGroupState::Ready;
    } else {
        _state = CheckReleased(map) ? QuestMapGroupState::Open : QuestMapGroupState::Close;
    }
}

QuestMapGraph::QuestMapGraph(const QuestMapLayout& layout, const std::vector<QuestRow>& quests,
                             const Records& records) {
    for (const auto& group : layout.Groups)
        for (const auto& row : group.Nodes) AddNode(row, quests, records);
    for (Node* node : Nodes) Connect(*node, layout);
    for (const auto& group : layout.Groups) Groups.emplace_back(QuestMapGroupModel(group), *this);
}

void QuestMapGraph::AddNode(const QuestMapNodeModel::LayoutNode& row, const std::vector<QuestRow>& quests,
                            const Records& records) {
    const QuestRow* const quest = FirstWith(quests, &QuestRow::ID, row.QuestId);
    if (!quest) {
        // Only empty and general places may lack a quest. Other rows are logged and left out, and
        // Connect then skips the roads that come from them.
        if (!QuestMapUtility::IsEmptyQuest(row.QuestId) && row.NodeKind != QuestMapNodeKind::General)
            return Log::Error(
                Format("Error : Don't Found questData from nodeData.QuestId<{0}>", row.QuestId));
        _ownedNodes.emplace_back(QuestMapNodeModel(row));
    } else if (quest->RandomQuestFlag) {
        const QuestRecord* const record = FirstWith(records, &QuestRecord::MasterQuestId, row.QuestId);
        // Before a random quest has a record, a default one takes its place.
        _ownedNodes.emplace_back(QuestMapNodeModel(*quest, row, record ? *record : QuestRecord()));
    } else {
        _ownedNodes.emplace_back(QuestMapNodeModel(*quest, row));
    }
    // Nodes points into _ownedNodes, as neighbours, groups and links do later, so that container
    // must not move its elements as it grows.
    Node* const node = Nodes.emplace_back(&_ownedNodes.back());
    if (node->IsStart()) StartNodeController = node;
    if (node->IsGoal()) GoalNodeController = node;
}

void QuestMapGraph::Connect(Node& node, const QuestMapLayout& layout) {
    for (const int32_t previousId : node.Model.PreviousNodeIds) {
        Node* const previous = FindNodeController(previousId);
        if (!previous) continue;
        // Neighbours are noted before the check for a known link, which only keeps the road itself
        // from being made twice.
        node.PreviousNodeControllers.push_back(previous);
        previous->NextNodeControllers.push_back(&node);
        if (std::ranges::any_of(Links, [&](const auto& link) { return link.Equals(*previous, node); }))
            continue;

        // The road runs from node to node through the bends of its curve. Bends are scaled by the
        // node distance before the two ends, which are view positions already, are added. Without
        // a curve two points remain, a straight line; if several curves match, the last one
        // counts.
        std::vector<glm::vec2> points;
        for (const auto& curve : layout.Curves)
            if (curve.PreviousQuestId == previousId && curve.NextQuestIds == node.QuestId())
                points = curve.Positions;
        for (glm::vec2& bend : points) bend *= QuestMapUtility::QuestMapNodeDistance;
        points.insert(points.begin(), previous->ViewPosition());
        points.push_back(node.ViewPosition());
        auto& link = Links.emplace_back(QuestMapLinkModel(std::move(points)), *previous, node);
        // Both ends keep the link's address, and so do the groups, so Links must not move its
        // elements either.
        for (Node* end : {previous, &node}) end->LinkControllers.push_back(&link);
    }
}

void QuestMapGraph::UpdateNodeState(const Records& records,
                                    const std::vector<int32_t>& firstClearedQuestIds) {
    QuestMapNodes firstCleared;
    for (const QuestRecord& record : records) {
        // A record that isn't released leaves its node's state and LottedQuestID as they were.
        if (!record.IsRelease) continue;
        Node* const node = FindNodeController(record.MasterQuestId);
        if (!node) {
            Log::Error(Format(
                "クエストマップにクエスト<{0}>のマスが存在しません。QuestMapEditorを確認してください。",
                Data::MasterIdUtility::MasterIdToString(record.MasterQuestId)));
            continue;
        }
        if (std::ranges::count(firstClearedQuestIds, record.MasterQuestId) == 0) {
            // For a quest outside the list of first clears the count decides: 0 gives Open, 3
            // gives Cleared.
            node->State = record.ClearCount > 0 ? State::Cleared : State::Open;
        } else if (record.ClearCount == 0 || CheckRandomReset(*node, records)) {
            // Named as a first clear, but either never counted or drawn anew, so it can be played
            // again. It stays out of firstCleared and therefore releases no group.
            node->State = State::Open;
        } else {
            node->State = State::FirstCleared;
            firstCleared.push_back(node);
        }
        node->EntryWanted = record.EntryWanted;
        node->Model.LottedQuestID = record.LottedMasterQuestId;
    }
    // Empty places have no quest to clear, and as Cleared they let the road pass on to what lies
    // behind them. This has to come before the groups, which read these states.
    for (Node* node : Nodes)
        if (node->IsEmpty()) node->State = State::Cleared;

    for (QuestMapGroupController& group : Groups) {
        group.UpdateState(*this, firstCleared);
        // In a closed group the nodes keep the state that the records gave them.
        if (!group.IsOpen()) continue;
        for (Node* node : group.NodeControllers)
            if (!node->IsCleared()) node->State = ReachedState(*node);
    }
    for (QuestMapLinkController& link : Links) link.UpdateLines();
}

Node* QuestMapGraph::FindNodeController(int32_t masterQuestId) const {
    // If two nodes shared a quest id, the one added first would be found.
    auto* const found = FirstWith(Nodes, &Node::QuestId, masterQuestId);
    return found ? *found : nullptr;
}

QuestMapNodes QuestMapGraph::NodesIn(State state) const {
    QuestMapNodes found;
    for (Node* node : Nodes)
        if (node->State == state) found.push_back(node);
    return found;
}

bool QuestMapGraph::AnyContainRandomQuest() const {
    return std::ranges::any_of(Nodes, [](const Node* node) { return node->Model.LottedQuestID > 0; });
}

float QuestMapGraph::AchievementRate() const {
    int quests = 0, cleared = 0;
    for (const Node* node : Nodes) {
        // Empty places are set to Cleared above and would raise the rate. With 10 places of which
        // 2 are empty, 4 cleared quests out of 8 give 0.5.
        const bool isQuest = !node->IsEmpty() && !node->IsGeneral();
        quests += isQuest;
        cleared += isQuest && node->IsCleared();
    }
    // A map without quests gives 0 instead of a division by zero.
    return quests ? float(cleared) / float(quests) : 0;
}

Rect QuestMapGraph::CalculateViewBounds() const {
    std::vector<glm::vec2> places;
    for (const Node* node : Nodes)
        if (node->IsVisible()) places.push_back(node->ViewPosition());
    return QuestMapUtility::CalcurateBounds(places);
}

QuestMapNodes QuestMapGraph::FocusNodes() const {
    const QuestMapNodes firstCleared = NodesIn(State::FirstCleared);
    QuestMapNodes focus;
    // Each first clear adds the node where its road goes on, so two that lead to the same node add
    // it twice.
    for (const Node* node : firstCleared) {
        if (Node* next = After(*node)) focus.push_back(next);
    }
    // At the end of the tale nothing follows, so the view stays with the quest just cleared.
    // Without a first clear the result is empty.
    if (focus.empty() && !firstCleared.empty()) focus.push_back(firstCleared.front());
    return focus;
}

}
