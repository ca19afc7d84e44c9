#pragma once

#include "features/quest/information/QuestLookups.h"
#include "features/quest/map/QuestMapInformation.h"
#include "features/quest/map/QuestMapLayoutController.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

class QuestMapCharacterController;
class QuestMapView;

// The chapter whose map is open, and whether that has been entered since the game started.
struct QuestMapModel {
    void EnterQuestMap() const;
    bool IsEnteredQuestMap() const;

    int32_t MasterQuestGroupId = 0;
};

// Runs a quest map: builds it, keeps it in step with the player's records, holds the selection, and sets out.
class QuestMapViewModel final : public UIBehaviour, public IQuestMapJump {
  public:
    // False where the map can't be shown. Without a quest, -1, it begins where the player last was.
    Routine<bool> Startup(QuestMapModel model, int32_t masterQuestId, bool randomQuestLot);
    void Shutdown();

    // Whether that is a change.
    bool ChangeSelectionNodeController(QuestMapNodeController* place);
    // Its start button may have come to lie under the panel.
    void RevealSelection() const { _questMapCamera->Reveal(_selectedNodeController->ViewPosition()); }
    void OnClickedQuestStartButton();
    // Even a condition that is met can be shown first.
    void RequestDeparture(QuestMapNodeController& place, bool forceOpenCondition);
    void OnClickedClosedPlace(const QuestMapNodeController& place);
    void JumpQuestMap(int32_t masterQuestId) override { Start(Jump(masterQuestId)); }

    bool IsPlayingPeformance() const { return _performanceSection->IsPlaying(); }
    // The chapter's title, on the first visit.
    Routine<> PlayScenarioStartPerformance();
    Routine<> PlayFirstClearedPeformance();
    // Whether the quest that was cleared last sends the player back to the field.
    bool QuestForceExit();

    void OpenQuestInformation(int32_t masterQuestId, int32_t lottedQuestId, bool released);
    void RequestOpenMainMenu(int32_t masterQuestId);
    // As the servers tell it; as the map knows it. Nothing uses these yet.
    Routine<> RequestOpenReleaseCondition(int32_t masterQuestId, bool forceOpenCondition);
    void OpenReleaseCondition(int32_t masterQuestId);

    bool ClosingQuestMapAndBoard = false;

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    FIELDS_AFTER(UIBehaviour, _questMapInformation, _questMapCamera,
                 AS(_scenarioStartAnimationTemplate, "scenarioStartTemplate"),
                 AS(_questStartButtonTemplate, "startButtonTemplate"));

  private:
    QuestMapView& View() const;
    QuestMapLayoutController& Layout() const;
    QuestMapCharacterController& Character() const;

    // False where the servers have not done it yet.
    Routine<bool> DrawRandomQuests();
    Routine<std::optional<QuestMapGraph::Records>> RequestRecords(double patience);
    // False where the records did not come; the map then stays as it was.
    Routine<bool> UpdateState();
    void ApplyRecords(const QuestMapGraph::Records& records);
    Routine<> UpdateAndPerform();
    // Before a tap on a place does what it says: asks again for what did not come. False where that has led
    // elsewhere, or still does not come.
    Routine<bool> CatchUp();
    Routine<> TellOf(const QuestMapNodeController* closedPlace);
    // The one that was cleared last, else the map's start.
    QuestMapNodeController* LastNode() const;
    void InitPosition(int32_t masterQuestId);
    Routine<> Jump(int32_t masterQuestId);

    void OnReceiveQuestEndNotify();
    void OnReceiveQuestResultStartNotify();
    void OnReceiveQuestResultEndNotify(const std::vector<World::QuestRecord>& records);

    // Setting out (QuestMapAcceptance.cpp).
    Routine<> Depart(QuestMapNodeController* place, bool forceOpenCondition);
    Routine<bool> CheckConditions(QuestMapNodeController* place, bool forceOpenCondition);
    Routine<> PlayAcceptedQuestPerformance();

    Ref<QuestMapInformation> _questMapInformation;
    Ref<QuestMapCamera> _questMapCamera;
    Asset<QuestMapScenarioPerformanceModel> _scenarioStartAnimationTemplate;
    Asset<QuestStartButton> _questStartButtonTemplate;

    World::Receiver<World::QuestInformationMediator> _information;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    World::Receiver<World::QuestBoardMediator> _board;
    QuestMapModel _model;
    QuestMapPerformanceSectionPtr _performanceSection = std::make_shared<QuestMapPerformanceSection>();
    // While the result of a story or a reward lies over the map.
    std::optional<QuestMapPerformanceScope> _result;
    Ref<QuestStartButton> _questStartButton;
    QuestMapNodeController* _selectedNodeController = nullptr;
    bool _isBehind = false;
    // These work on the nodes, and end with them.
    RoutineSlot _departure, _update;
};

}
