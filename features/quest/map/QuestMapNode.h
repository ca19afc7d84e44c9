#pragma once

#include "features/quest/QuestUtility.h"
#include "features/quest/map/QuestMapUtility.h"
#include "world/ecs/components/QuestRecord.h"

namespace Tovanel::UI {

class QuestMapGraph;
class QuestMapGroupController;
class QuestMapLinkController;
class QuestMapNodeView;

// Unlock, Opening and FirstCleared last for one update: they wait for their part of the performance.
ENUM(QuestMapNodeState, (Hide, 0), (Close, 1), (Unlock, 2), (Opening, 3), (Open, 4), (Cleared, 5),
     (FirstCleared, 6));

// What the master rows say of one place on the map. An icon's id is negative for none.
struct QuestMapNodeModel {
    using LayoutNode = Data::QuestMapLayoutTable::QuestMapLayoutNode;

    explicit QuestMapNodeModel(const LayoutNode& layoutNodeData);
    QuestMapNodeModel(const QuestRow& questData, const LayoutNode& layoutNodeData);
    // It takes on the look of the quest that was drawn.
    QuestMapNodeModel(const QuestRow& questData, const LayoutNode& layoutNodeData,
                      const World::QuestRecord& randomQuestRecord);

    bool IsEmpty() const { return QuestMapUtility::IsEmptyQuest(QuestId); }
    // Stories and rewards keep their used picture in the next row.
    int32_t ClearedSymbolId() const;
    int32_t GetSkitNpcSymbolId(bool isCleared) const;

    int32_t QuestId, LottedQuestID = 0, SkitId = 0, QuestTimeLimitSecond = 0;
    std::string QuestName, RibbonText;
    Types::QuestKind QuestKind = Types::QuestKind::Quest;
    QuestMapNodeKind NodeKind;
    Data::QuestMapLayoutTable::GeneralNodeKind GeneralNodeKind;
    int32_t GeneralMasterId, BackgroundId, AreaIconId, SymbolId, LockId, NpcSymbolId;
    std::vector<int32_t> PreviousNodeIds;
    int32_t PositionX, PositionY;
    bool IsHideNpcIconUse, IsNeedRate, IsHideQuestName;

  private:
    void TakeQuest(const QuestRow& quest);
    void FindRibbonText();
};

// A place on the map: its state, its neighbours, and what follows from them.
class QuestMapNodeController {
  public:
    using enum QuestMapNodeState;

    explicit QuestMapNodeController(QuestMapNodeModel model) : Model(std::move(model)) {}

    int32_t QuestId() const { return Model.QuestId; }
    // The one that is played here.
    int32_t GetQuestId() const { return QuestUtility::ShownQuestId(Model.QuestId, Model.LottedQuestID); }
    glm::vec2 ViewPosition() const {
        return glm::vec2(Model.PositionX, Model.PositionY) * QuestMapUtility::QuestMapNodeDistance;
    }

    bool IsVisible() const { return State != Hide; }
    bool IsClose() const { return State == Close || State == Opening; }
    bool CanMove() const { return State >= Open; }
    bool IsCleared() const { return State >= Cleared; }
    bool IsFirstCleared() const { return State == FirstCleared; }
    bool IsLockType() const { return QuestMapUtility::IsValidIconId(Model.LockId); }
    bool IsLocking() const { return IsLockType() && (IsClose() || State == Unlock); }

    bool IsEmpty() const { return Model.IsEmpty(); }
    bool IsStart() const { return Model.NodeKind == QuestMapNodeKind::Start; }
    bool IsGoal() const { return Model.NodeKind == QuestMapNodeKind::Goal; }
    bool IsGeneral() const { return Model.NodeKind == QuestMapNodeKind::General; }
    bool IsGetJob() const { return Model.NodeKind == QuestMapNodeKind::GetJob; }
    bool IsQuest() const { return Model.QuestKind == Types::QuestKind::Quest; }
    bool IsSkit() const { return Model.QuestKind == Types::QuestKind::Skit; }
    bool IsSearch() const { return Model.QuestKind == Types::QuestKind::Search; }
    bool IsReward() const { return QuestUtility::IsReward(Model.QuestKind); }

    bool IsHideQuestName() const { return !IsEmpty() && Model.IsHideQuestName; }
    bool IsVisibleStrongEnemy() const { return !IsEmpty() && Model.IsNeedRate && !IsLocking(); }
    bool IsVisibleRibbon() const { return HasRibbon() && Model.NodeKind != QuestMapNodeKind::Tutorial; }
    bool IsVisibleTutorialRibbon() const { return HasRibbon() && !IsVisibleRibbon(); }
    bool IsVisibleQuestNamePlate() const { return !IsEmpty() && !IsReward() && !IsLocking() && !IsGeneral(); }
    bool IsVisibleClearStamp() const { return !IsEmpty() && State == Cleared; }

    bool CanQuestAccept() const { return !IsEmpty() && (IsQuest() || IsSearch()) && CanMove(); }
    bool CanRewardAccept() const { return !IsEmpty() && IsReward() && !IsCleared(); }
    bool CanSkitAccept() const { return !IsEmpty() && IsSkit(); }

    // Its group has opened while the map was open; has opened just now, and has yet to appear.
    bool IsGroupReleased() const;
    bool IsRequestAppear() const;
    QuestMapRouteKind RouteKind() const;

    // As far as this map knows it.
    Types::QuestReleaseCondition GetQuestReleaseCondition(const QuestMapGraph& map) const;

    QuestMapNodeModel Model;
    QuestMapNodeState State = Hide;
    // Somebody is calling for help there.
    bool EntryWanted = false;
    std::vector<QuestMapNodeController*> PreviousNodeControllers, NextNodeControllers;
    // The roads that end here. Nothing uses them yet.
    std::vector<QuestMapLinkController*> LinkControllers;
    const QuestMapGroupController* OwnerGroup = nullptr;
    Ref<QuestMapNodeView> View;

  private:
    bool HasRibbon() const { return !Model.RibbonText.empty() && !IsLocking(); }
};

}
