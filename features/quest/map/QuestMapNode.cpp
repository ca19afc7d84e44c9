/*
 * Builds what a node of the map shows and answers questions about its route and release
 * conditions. The model is put together in layers by delegating constructors: the layout's values
 * first, then the master quest's, then those of the quest drawn for it, where a later layer
 * replaces only what it has a value for. The ribbon text is derived from the resulting kinds. The
 * controller's answers depend on the group that owns the node, and a node without one belongs to
 * the main route.
 */
#include "features/quest/map/QuestMapNode.h"

#include "data/masterdata/MasterDataTable.h"
#include "features/quest/map/QuestMapGraph.h"

namespace Tovanel::UI {

namespace {

// 0 for none.
int32_t RibbonTextId(const QuestMapNodeModel& node) {
    constexpr int32_t Treasure = 110020005, BeforeFirstKind = 20000000;
    // The text ids are built from the enums' numeric values, so renumbering NodeKind or
    // GeneralNodeKind would change which text appears.
    const int32_t kind = int32_t(node.NodeKind);
    if (node.NodeKind == QuestMapNodeKind::Regular)
        return QuestUtility::IsReward(node.QuestKind) ? Treasure : 0;
    if (node.NodeKind == QuestMapNodeKind::General)
        return BeforeFirstKind + kind + int32_t(node.GeneralNodeKind);
    // The texts skip a number behind the boss's.
    return BeforeFirstKind + kind + (node.NodeKind > QuestMapNodeKind::Boss);
}

}

QuestMapNodeModel::QuestMapNodeModel(const LayoutNode& node)
    : QuestId(node.QuestId),
      NodeKind(node.NodeKind),
      GeneralNodeKind(node.GeneralNodeKind),
      GeneralMasterId(node.GeneralMasterId),
      BackgroundId(node.BackgroundIconId),
      AreaIconId(node.AreaIconId),
      SymbolId(node.SymbolIconId),
      LockId(node.LockIconId),
      NpcSymbolId(node.NpcSymbolIconId),
      PreviousNodeIds(node.ArrivalQuestIds),
      PositionX(node.PositionX),
      PositionY(node.PositionY),
      IsHideNpcIconUse(node.IsHideNpcIconUse),
      IsNeedRate(node.IsNeedRate),
      IsHideQuestName(node.IsHideQuestName) {
    FindRibbonText();
}

QuestMapNodeModel::QuestMapNodeModel(const QuestRow& quest, const LayoutNode& node)
    : QuestMapNodeModel(node) {
    QuestId = quest.ID;
    SkitId = quest.SkitId;
    TakeQuest(quest);
    // A negative lock in the layout means it names none, and the quest's own is taken.
    if (LockId < 0) LockId = quest.NodeLockIconId;
}

QuestMapNodeModel::QuestMapNodeModel(const QuestRow& quest, const LayoutNode& node,
                                     const World::QuestRecord& record)
    : QuestMapNodeModel(quest, node) {
    // Kept even if no row is found for it; the master quest's values then stand. QuestId and
    // SkitId remain the master quest's in either case.
    LottedQuestID = record.LottedMasterQuestId;
    if (const QuestRow* lotted = Data::Master().QuestTable->Find(LottedQuestID)) {
        TakeQuest(*lotted);
        if (Data::QuestMapLayoutTable::IsValidNodeKind(lotted->NodeKind)) NodeKind = lotted->NodeKind;
        // For the background 0 is a value of its own, while the icons below count only from 1 up.
        if (lotted->NodeBackgroundId >= 0) BackgroundId = lotted->NodeBackgroundId;
        if (lotted->NodeAreaId >= 1) AreaIconId = lotted->NodeAreaId;
        if (lotted->NodeSymbolIconId >= 1) SymbolId = lotted->NodeSymbolIconId;
        if (lotted->NodeNpcSymbolIconId >= 1) NpcSymbolId = lotted->NodeNpcSymbolIconId;
        // Falls back to the layout's lock and not to LockId, which may already hold the master
        // quest's.
        LockId = lotted->NodeLockIconId >= 0 ? lotted->NodeLockIconId : node.LockIconId;
        // The drawn quest can add hiding but not lift what the layout asks for.
        IsHideQuestName |= lotted->NodeHideQuestName;
        IsHideNpcIconUse |= lotted->NodeHideNpcIcon;
    }
    // Done a second time because the drawn quest may have changed the node kind or quest kind the
    // ribbon depends on.
    FindRibbonText();
}

void QuestMapNodeModel::TakeQuest(const QuestRow& quest) {
    QuestName = quest.Name;
    QuestKind = quest.QuestKind;
    QuestTimeLimitSecond = quest.TimeLimitSecond;
}

void QuestMapNodeModel::FindRibbonText() {
    const int32_t id = RibbonTextId(*this);
    RibbonText = id ? QuestUtility::Text(id) : "";
}

int32_t QuestMapNodeModel::ClearedSymbolId() const {
    const bool hasOne = QuestKind == Types::QuestKind::Skit || QuestUtility::IsReward(QuestKind);
    // The cleared picture has the id after the normal one, so symbol 7 gives 8. Other quest kinds,
    // and nodes without a symbol, give -1.
    return hasOne && SymbolId >= 0 ? SymbolId + 1 : -1;
}

int32_t QuestMapNodeModel::GetSkitNpcSymbolId(bool isCleared) const {
    if (isCleared || !IsHideNpcIconUse || NpcSymbolId < 0) return NpcSymbolId;
    return Data::Master().QuestMapIconSymbolTable->GetHideNpcIconId();
}

bool QuestMapNodeController::IsGroupReleased() const { return OwnerGroup && OwnerGroup->IsReleased(); }
bool QuestMapNodeController::IsRequestAppear() const { return OwnerGroup && OwnerGroup->IsReleaseTrigger(); }

QuestMapRouteKind QuestMapNodeController::RouteKind() const {
    return OwnerGroup ? OwnerGroup->Model.RouteKind : QuestMapRouteKind::Main;
}

Types::QuestReleaseCondition QuestMapNodeController::GetQuestReleaseCondition(
    const QuestMapGraph& map) const {
    // The condition and its requirements carry this node's own cleared state, while each target
    // carries that of its own node. A quest without rows gets an empty list.
    Types::QuestReleaseCondition condition{.IsAchieved = IsCleared()};
    for (const auto& row :
         Data::Master().QuestReleaseConditionTable->TryFindQuestReleaseCondition(QuestId())) {
        Types::QuestReleaseRequirement requirement{row.ID, {}, IsCleared()};
        for (const int32_t targetId : row.TargetIds) {
            // A target that has no node on this map counts as not cleared.
            const QuestMapNodeController* const target = map.FindNodeController(targetId);
            requirement.Targets.push_back({targetId, target && target->IsCleared()});
        }
        condition.QuestReleaseRequirements.push_back(std::move(requirement));
    }
    return condition;
}

}
