#pragma once

#include "features/quest/information/QuestLookups.h"
#include "features/quest/map/QuestMapViewModel.h"
#include "ui/framework/UIBehaviourHooks.h"

namespace World {
class SceneSettings;
}

namespace Tovanel::UI {

// What the screen that opens the map offers to its edge, OpenQuestMapViewTransition.
struct IQuestMapLookup {
    int32_t MasterQuestGroupId = 0;
    // Where the map begins; -1 leaves that to it.
    int32_t MasterQuestId = -1;
    // The chapter's random quests are drawn first.
    bool RandomQuestLot = false;

  protected:
    virtual ~IQuestMapLookup() = default;
};

// The window of a quest map: how it comes, the windows that it opens, and all ways out.
class QuestMapView final : public UIBehaviour,
                           public IQuestConditionLookup,
                           public IQuestInformationLookup,
                           public IItemDetailPopupLookup,
                           public ICloseTriggerReceiver {
  public:
    // Begins behind a fade, and lifts it. A map that can't be shown leads back to the board.
    Routine<> Startup(int32_t masterQuestGroupId, int32_t masterQuestId, bool randomQuestLot);
    void Shutdown();
    // In Japan.
    const CalendarTime& MapInTime() const { return _mapInTime; }

    // Back to the board. The first: not while touches are blocked.
    void CloseQuestMap(bool isTouchBlock, bool isCheckRandomQuestLot);
    // Back to the field: after a story or a reward that asks for it; after the chapter's end.
    bool QuestForceExit(const QuestMapNodeController& place);
    void GoalAfterCloseMap();

    void OpenQuestAcceptanceCondition(const Types::QuestAcceptanceCondition& condition);
    void OpenQuestReleaseCondition(const Types::QuestReleaseCondition& condition);
    void OpenQuestInformation(int32_t masterQuestId, int32_t lottedMasterQuestId, bool released);
    void OpenItemDetailPopup(std::shared_ptr<ItemModel> item);
    void OpenGacha() { Transition(_toGacha); }
    void OpenShop() { Transition(_toShop); }
    // To one of these, which then stands in the frame of all contents; or the map comes back.
    void GiveWay(bool isAside);

    int32_t MasterQuestId() const override { return _masterQuestId; }
    int32_t LottedQuestMasterId() const override { return _lottedQuestMasterId; }
    Ref<IQuestMapJump> QuestMapJump() const override { return &Controller(); }
    std::shared_ptr<ItemModel> GetItemModel() override { return _itemModel; }

    void OnStart() override;
    void OnEnd() override;
    void OnCloseTriggered() override;
    FIELDS_AFTER(UIBehaviour, _toCloseQuestMap, _toCondition,
                 AS(_toOpenQuestInformation, "toQuestInformation"),
                 AS(_toOpenUnReleasedQuestInformation, "toUnreleasedQuest"),
                 AS(_toItemDetailPopupTransition, "toItemPopup"), _toGacha, _toShop, _returnButtonParent,
                 _closeButtonParent, _canvasGroup, _blackImage);

  private:
    QuestMapViewModel& Controller() const;
    QuestMapLayoutController& Layout() const;

    // The day has changed under the random quests of this map; or under the one that the player is on.
    bool HasMapExpired() const;
    bool IsRandomQuestResetDue() const;
    bool IsReAcceptWaiting() const;
    bool IsInTown() const;
    Routine<> ReturnToBoard(bool asksFirst);
    void OnClickLeaveButton();
    // To the field. It asks first where something would be lost.
    Routine<> Leave();
    // With the quest moved on to its end first, or not.
    Routine<> CloseQuestMapAndBoard(bool advancesQuest);
    Routine<> FollowIntoTheArea();

    UITransitionDestination _toCloseQuestMap, _toCondition, _toOpenQuestInformation,
        _toOpenUnReleasedQuestInformation, _toItemDetailPopupTransition, _toGacha, _toShop;
    Ref<Rectangle> _returnButtonParent, _closeButtonParent;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _blackImage;

    World::Receiver<World::QuestBoardMediator> _board;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    Ref<World::SceneSettings> _sceneSettings;
    CalendarTime _mapInTime;
    // When the quest that the player is on began.
    std::optional<CalendarTime> _timeLimitData;
    int32_t _acceptedQuestId = 0, _masterQuestId = 0, _lottedQuestMasterId = 0;
    std::shared_ptr<ItemModel> _itemModel;
    RoutineSlot _leaving, _following;
};

}
