#pragma once

#include "features/quest/information/QuestLookups.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/RadioGroup.h"

// The window about a quest has a node for each tab. Every move between them, and every way out, passes its
// hub.
namespace Tovanel::UI {

// The tabs, and what the window is about.
class QuestInformationHeaderView final : public UIBehaviour {
  public:
    void Setup(const IQuestInformationLookup& lookup);
    void SelectTab(QuestInformationTab tab);
    void SetTabActive(QuestInformationTab tab, bool isActive);
    void RequestExit() { IsRequestExit = true; }
    // From a tab's node.
    void TransitionToHub() { Transition(_toHub); }

    QuestInformationTab CurrentTab = QuestInformationTab::Quest;
    int32_t MasterQuestId = 0, LottedMasterQuestId = 0;
    // None where the window is about the quest that the player is on.
    Ref<IQuestMapJump> QuestMapJump;
    bool IsReady = false, IsRequestExit = false;

    void OnCreated() override;
    FIELDS_AFTER(UIBehaviour, _tabGroup, _tabViews, _toHub);

  private:
    Ref<RadioGroup> _tabGroup;
    std::vector<Ref<SceneObject>> _tabViews;
    UITransitionDestination _toHub;
};

// What the node of each tab has.
class QuestInformationViewBase : public ICloseTriggerReceiver {
  public:
    void OnCloseTriggered() override { Exit(); }

  protected:
    virtual ~QuestInformationViewBase() = default;
    virtual QuestInformationHeaderView& GetHeaderView() const = 0;
    void Exit() const;
    // With the field behind it, as the player sets out.
    Routine<> FadeExit() const;
};

}
