#pragma once

#include "features/menus/contents/ContentBase.h"
#include "features/quest/board/QuestBoardFooterView.h"
#include "features/quest/map/QuestMapView.h"

namespace Tovanel::UI {

// One page of the board: the chapters of a category, and where a tap on one leads.
class QuestBoardSummaryViewBase : public ContentBase, public IQuestMapLookup, public IQuestConditionLookup {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::QuestBoard; }
    // The board's footer has the way out.
    void OnClickBackButton() override {}

    // From there to the page of the chosen tab.
    void TransitionToEntry();
    void TransitionToExit();

    void OnStart() override;
    void OnEnd() override;
    FIELDS_AFTER(ContentBase, _rootView, _toEntry, _toQuestMap, _toGroupReleaseCondition, _toExit);
    CALLS(TransitionToExit, TransitionToGroupReleaseCondition);

  protected:
    virtual Types::QuestGroupCategory QuestGroupCategory() const = 0;
    virtual void OnSetup(const QuestBoardFooterView::Page& page) = 0;
    Routine<> OnClickBanner(Types::QuestGroupSummary summary);

  private:
    QuestBoardFooterView& Board() const;
    Routine<> TransitionToQuestMap(int32_t masterQuestGroupId);
    void TransitionToGroupReleaseCondition(int32_t masterQuestGroupId);

    Ref<SceneObject> _rootView;
    UITransitionDestination _toEntry, _toQuestMap, _toGroupReleaseCondition, _toExit;
    // It stays under a window, and for the picture that the menu keeps of it.
    bool _hideView = false;
};

}
