#pragma once

#include "features/quest/map/QuestMapCamera.h"
#include "features/quest/map/QuestMapGraph.h"
#include "features/quest/map/QuestMapLinkView.h"
#include "features/quest/map/QuestMapNodeView.h"

namespace Tovanel::UI {

// Puts a map's nodes and roads on the screen, and performs what first clears have changed.
class QuestMapLayoutController final : public UIBehaviour {
  public:
    void Startup(const QuestMapLayout& layout, const std::vector<QuestRow>& quests,
                 QuestMapPerformanceSectionPtr performanceSection, const QuestMapGraph::Records& records);
    void Shutdown();

    // Null while no map is built.
    QuestMapGraph* Map() const { return _map.get(); }
    QuestMapNodeController* FindNodeController(int32_t masterQuestId) const {
        return _map ? _map->FindNodeController(masterQuestId) : nullptr;
    }
    void UpdateNodeView();
    bool IsReady() const;

    // Stamps, new routes, roads, locks, and on to the next quest. It ends at once when the map is shut down.
    Routine<> PlayFirstClearedPeformance();
    // Whether the chapter's end was shown since this was last asked.
    bool TakeScenarioEndPerformancePlay() { return std::exchange(_scenarioEndPerformancePlay, false); }

    FIELDS_AFTER(UIBehaviour, AS(_questMapNodeTemplate, "nodeTemplate"),
                 AS(_questMapLinkTemplate, "linkTemplate"),
                 AS(_questScenarioEndTemplate, "scenarioEndTemplate"), _questMapCamera);

  private:
    using NodeAnimation = Routine<> (QuestMapNodeView::*)();

    Routine<> DoFirstClearedPeformance();
    Routine<> DoGroupReleasePeformance();
    Routine<> DoNodeFocusPerformance();
    Routine<> DoScenarioEndPerformance();
    // All at once.
    Routine<> PlayOn(QuestMapNodes nodes, NodeAnimation animation);
    // Does nothing for a line that does not wait for it.
    Routine<> Grow(QuestMapLinkController* link, QuestMapLinkController::Line* line);
    Routine<> LookAt(glm::vec2 place);

    Asset<QuestMapNodeView> _questMapNodeTemplate;
    Asset<QuestMapLinkView> _questMapLinkTemplate;
    Asset<QuestMapScenarioPerformanceModel> _questScenarioEndTemplate;
    Ref<QuestMapCamera> _questMapCamera;

    std::unique_ptr<QuestMapGraph> _map;
    QuestMapPerformanceSectionPtr _performanceSection;
    RoutineSlot _performance;
    bool _scenarioEndPerformancePlay = false;
};

}
