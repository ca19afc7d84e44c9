#pragma once

#include "data/events/GameEvents.h"
#include "platform/ui/Graphic.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/TabGroup.h"

namespace Tovanel::UI {

// The information panel's strip of tabs. Each page is a node of the panel's graph, reached from a hub.
class GeneralInformationTabView final : public UIBehaviour {
  public:
    ENUM(TabType, (Friend, 0), (Talk, 1), (Mission, 2), (News, 3));

    TabType CurrentState() const { return _currentState; }
    static bool IsEnableGeneralInformation();
    // For a tap on what is turned off until the tutorial is over, or while the panel's contents are stopped.
    static void TellWhyOff();

    // Marks it on the strip.
    void SelectTab(TabType state);
    // Leads the graph to its page.
    void ChangeToState(TabType state);
    void Visible(TabType type);
    // True while the tabs that can be turned off are.
    bool UpdateTabState();

    // Where it opens.
    TabType DefaultTabType_Tutorial = TabType::Talk, DefaultTabType_Game = TabType::News;

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _tabGroup, AS(_pageSceneObject, "pages"),
                 AS(_pageVisibleInnerTabBg, "pagesWithInnerTabs"), _innerTabBg, DefaultTabType_Tutorial,
                 DefaultTabType_Game, _disableTabs, _candidateTabType);

  private:
    Routine<> FollowTutorial();
    void OnSelectedTabChanged(Tab&, int32_t index) { ChangeToState(TabType(index)); }
    bool OnReceiveContentAccessStatusUpdatedEvent(Events::ContentAccessStatusUpdatedEvent&);
    bool OnReceiveReleaseSealedContentEvent(Events::ReleaseSealedContentEvent&) { return UpdateTabState(); }
    bool OnReceiveTutorialCompleteEvent(Events::TutorialCompleteEvent&) { return UpdateTabState(); }

    Ref<TabGroup> _tabGroup;
    std::vector<Ref<SceneObject>> _pageSceneObject;  // by TabType
    std::vector<TabType> _pageVisibleInnerTabBg;
    Ref<Graphic> _innerTabBg;
    // Those that can be turned off, and the one that takes their place.
    std::vector<TabType> _disableTabs{TabType::Friend, TabType::Mission};
    TabType _candidateTabType = TabType::Talk;

    TabType _currentState = TabType::Talk;
    bool _previousEnableGeneralInformation = true;
    RoutineSlot _tutorialWatch;
};

}
