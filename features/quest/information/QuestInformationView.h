#pragma once

#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestLookups.h"
#include "features/quest/information/QuestRewardList.h"
#include "features/quest/information/QuestTargetViews.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

// A block of a quest's special rules: a caption and its lines.
class QuestRegulationView final : public Component {
  public:
    void SetCaption(const std::string& caption) { _captionText->SetText(caption); }
    void AddItem(const std::string& regulation);
    // Nothing uses it yet.
    void ClearRegulation() { _itemParent->DestroyChildren(); }
    FIELDS(AS(_captionText, "caption"), AS(_itemParent, "items"), _itemTemplate);

  private:
    Ref<UITextReference> _captionText;
    Ref<SceneObject> _itemParent;
    Asset<TextElement> _itemTemplate;
};

// The description of a quest, as both of its windows show it. Each part is filled once.
class QuestInformationView final : public Component {
  public:
    static constexpr size_t MaxTargetCount = 5;

    // It gives the row of the quest that is shown, which is the drawn one if there is one, or null where a
    // row is missing.
    const QuestRow* SetupQuestCaption(int32_t masterQuestId, int32_t lottedQuestId);
    // These also show progress and channel where the player is on that quest.
    void SetupClearCondition(const QuestRow& quest, bool isAcceptedQuest);
    // A quest goes on behind its window.
    void UpdateProgresses();
    void SetupRoomInformation(const QuestRow& quest, bool isAcceptedQuest);
    // With the quest's limit, or with what a quest under way has left of it.
    void SetupBasicRule(const QuestRow& quest, int32_t timeLimitSeconds, bool isUnderWay = false);
    void SetupSpecialRule(const QuestRow& quest);
    // It has targets, and all are reached.
    bool ClearedQuest() const;

    Event<int32_t /*masterQuestEventId*/> OnClickTarget;
    Ref<QuestRewardList> RewardList;
    Ref<UIButton> DecideButton, LeaveButton, OpenReleaseConditionButton, ChangeRoomButton;

    void OnCreated() override { _inprogress.Register(); }
    FIELDS(_questNameText, _chapterText, _descriptionText, RewardList, AS(_targetListParent, "targets"),
           AS(_targetIconTemplate, "targetTemplate"), AS(_specialRuleRegulationParent, "rules"),
           AS(_specialRuleRegulationTemplate, "ruleTemplate"), AS(_basicRuleTimeLimitText, "timeLimitText"),
           AS(_basicRuleContinueText, "continueText"), _fieldNameText, _roomNameText, DecideButton,
           LeaveButton, OpenReleaseConditionButton, ChangeRoomButton);

  private:
    Ref<UITextReference> _questNameText, _chapterText, _descriptionText, _basicRuleTimeLimitText,
        _basicRuleContinueText, _fieldNameText, _roomNameText;
    Ref<SceneObject> _targetListParent, _specialRuleRegulationParent;
    Asset<QuestTargetIconView> _targetIconTemplate;
    Asset<QuestRegulationView> _specialRuleRegulationTemplate;

    World::Receiver<World::QuestInprogressMediator> _inprogress;
    std::vector<Ref<QuestTargetIconView>> _targetIconList;
};

// The node that shows such a description, and leads from it to rewards, targets, conditions and channels.
class QuestDescriptionNode : public UIBehaviour,
                             public IItemDetailPopupLookup,
                             public IQuestTargetInformationLookup,
                             public IQuestConditionLookup {
  public:
    std::shared_ptr<ItemModel> GetItemModel() override { return _itemModel; }
    int32_t MasterQuestEventId() const override { return _masterQuestEventId; }

    void OnCreated() override;
    FIELDS_AFTER(UIBehaviour, AS(_view, "questInformationView"), AS(_toItemDetailPopup, "toItemPopup"),
                 AS(_toQuestTargetInformation, "toTarget"), _toCondition, _toRoomChange);

  protected:
    // Name and rewards. It gives the row of the quest that is shown, or null where a row is missing.
    const QuestRow* Describe(int32_t masterQuestId, int32_t lottedQuestId, Ref<IQuestMapJump> questMapJump);
    bool IsAcceptedQuest() const { return !_questMapJump; }
    // None during the tutorial; it tells whether they are there.
    bool ShowButtons();
    void ShowReleaseCondition(const Types::QuestReleaseCondition& condition);
    void ShowAcceptanceCondition(const Types::QuestAcceptanceCondition& condition);

    Ref<QuestInformationView> _view;
    World::Receiver<World::QuestInformationMediator> _information;
    int32_t _masterQuestId = 0, _lottedQuestId = 0, _masterQuestGroupId = 0;

  private:
    Routine<> OnClickReleaseCondition();

    UITransitionDestination _toItemDetailPopup, _toQuestTargetInformation, _toCondition, _toRoomChange;
    Ref<IQuestMapJump> _questMapJump;
    std::optional<Types::QuestReleaseCondition> _releaseCondition;
    std::shared_ptr<ItemModel> _itemModel;
    int32_t _masterQuestEventId = 0;
};

}
