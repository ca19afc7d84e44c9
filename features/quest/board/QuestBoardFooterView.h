#pragma once

#include "data/events/GameEvents.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/RadioGroup.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestGroupSummaryMediator.h"

namespace Tovanel::UI {

// The board's tabs and its way out. It asks the servers for the chapters, and knows which of them are new.
class QuestBoardFooterView final : public UIBehaviour,
                                   public ICloseTriggerReceiver,
                                   public ISubWindowFailedReceiver,
                                   public IUpdatableBehaviour {
  public:
    using Category = Types::QuestGroupCategory;

    // What stands under one tab.
    struct Page {
        // None as long as the servers have not told.
        std::optional<std::vector<Types::QuestGroupSummary>> Summaries;
        // Chapters that were never seen; those that were, and have not been opened since they changed.
        std::vector<int64_t> NewAnimationIds, NewIconIds;
        bool HasBeenSeen = false;
    };

    // Asks again.
    void Setup();
    // The current tab can be shown, if only to say that its chapters have not come.
    bool IsReady() const;
    void QuestBoardPartsDisplay(bool isShown);

    Category CurrentQuestGroupCategory() const { return Category(_currentTab); }
    const Page& PageOf(Category category) const { return _pages.at(size_t(category)); }
    // The page has been seen; the chapter is being opened.
    void RemoveNewQuestGroupIds(Category category);
    void RemoveNewIconQuestGroupId(int64_t masterQuestGroupId);

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    void OnUpdate() override;
    void OnCloseTriggered() override;
    // A map that can't be fetched would leave the screen dark.
    void OnSubWindowFailed() override { Transition(_toReturn); }
    FIELDS_AFTER(UIBehaviour, _toReturn, _radioGroup, AS(_footerNewIcons, "newIcons"), _closeButtonParent,
                 _footerRoot, AS(_questBoardBackground, "background"));

  private:
    Routine<> LoadAll();
    // Unless it is there, or on its way.
    RoutineHandle StartLoading(int32_t tab);
    // What comes late is shown when it comes.
    Routine<> Load(int32_t tab);
    void PickNewQuest(Page& page);
    void UpdateFooterButtonNewIcon();
    bool OnQuestBoardEvent(Events::QuestBoardEvent&);
    void OnSelectTab(RadioButton&, int32_t index);
    void ShowTab();
    void OnClickCloseButton();
    Routine<> OnCloseButtonProcess();

    UITransitionDestination _toReturn;
    // The tabs and their marks stand in the order of the categories.
    Ref<RadioGroup> _radioGroup;
    std::vector<Ref<SceneObject>> _footerNewIcons;
    Ref<Rectangle> _closeButtonParent;
    Ref<SceneObject> _footerRoot, _questBoardBackground;

    World::Receiver<World::QuestBoardMediator> _board;
    World::Receiver<World::QuestGroupSummaryMediator> _summaries;
    std::array<Page, 3> _pages;
    std::array<RoutineSlot, 3> _loading;
    // In real time; none while the board is closed.
    std::optional<double> _patienceEnds;
    // Under any tab.
    Data::EventScheduleExtensions::NextEnd _nextEnd;
    int32_t _currentTab = 0;
    RoutineSlot _setup, _closing;
};

}
