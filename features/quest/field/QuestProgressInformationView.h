/*
 * Keeps the rows of the quest being played together with its two ids, which others can read
 * through IQuestInformationLookup. Show fills them, the update methods change single rows, and
 * Hide empties them again. Whether the list is folded decides if an update stays with its row or
 * also turns the headline to it.
 */
#pragma once

#include "data/events/GameEvents.h"
#include "features/quest/information/QuestInformationTargetItem.h"
#include "features/quest/information/QuestLookups.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"

namespace Tovanel::UI {

// The targets of the quest that is being played: all of them, or folded to one line that shows them in turn.
class QuestProgressInformationView final : public UIBehaviour,
                                           public IUpdatableBehaviour,
                                           public IQuestInformationLookup,
                                           public ICloseTriggerReceiver {
  public:
    // Does nothing for the pair that is already shown or for a quest without a row. Otherwise it
    // replaces the quest shown before.
    void Show(int32_t masterQuestId, int32_t lottedQuestId);
    // Also stops the time limit and forgets the ids, so a later Show builds everything anew.
    void Hide();
    void UpdateProgress(int32_t masterQuestEventId, int32_t questEventProgress);
    void UpdateProgresses(const std::vector<Events::QuestEventData>& questEventDataList);

    size_t QuestProgressItemCount() const { return _questProgressItems.size(); }
    // Decides whether the button for folding is offered.
    bool IsMultipleQuestProgress() const { return QuestProgressItemCount() > 1; }

    int32_t MasterQuestId() const override { return _currentMasterQuestId; }
    int32_t LottedQuestMasterId() const override { return _currentLottedQuestId; }

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    void OnUpdate() override;
    void OnCloseTriggered() override;

    FIELDS_AFTER(UIBehaviour, _panel, _questName, AS(_questProgressListRoot, "list"),
                 AS(_headlineProgressItem, "headline"), AS(_questProgressItemTemplate, "itemTemplate"),
                 AS(_expandProgressListButton, "expandButton"), _expandIcon,
                 AS(_openInformationWindowButton, "informationButton"),
                 AS(_toInprogressQuestInformationWindow, "toInformation"));

  private:
    // Ties an event id to the item made for it. The view owns the item and destroys it in Hide.
    struct Row {
        int32_t MasterQuestEventId;
        Ref<QuestInformationTargetItem> Item;
    };

    // Folding starts the headline again from the first row.
    void UpdateQuestTargetList(bool isExpand);
    void OnHeadlineInformationChange();
    void OpenInformationWindow();
    Routine<> OfferToQuit();

    Ref<Rectangle> _panel;
    Ref<UITextReference> _questName;
    Ref<SceneObject> _questProgressListRoot, _expandIcon;
    Ref<QuestInformationTargetItem> _headlineProgressItem;
    Asset<QuestInformationTargetItem> _questProgressItemTemplate;
    Ref<UIButton> _expandProgressListButton, _openInformationWindowButton;
    UITransitionDestination _toInprogressQuestInformationWindow;

    std::vector<Row> _questProgressItems;
    // The row that the headline shows next.
    size_t _headlineAnimationItemIndex = 0;
    // 0 while it is hidden.
    int32_t _currentMasterQuestId = 0, _currentLottedQuestId = 0;
    // The second flag is set on the way to the information window, so that OnEnd keeps the rows.
    // OnStart and Hide clear it.
    bool _isExpandedProgressList = false, _isOpeningInformationWindow = false;
    // Holds the question whether to quit, and tells whether it is still open.
    RoutineSlot _quitDialog;
};

}
