#pragma once

#include "features/quest/QuestCharacterFeedPlayer.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestRewardList.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// What lies over the map: the chapter, how much of it is done, and what the selected quest is about.
class QuestMapInformation final : public Component {
  public:
    void Startup(const QuestGroupRow& questGroup);
    // The latest counts.
    void LoadQuestInformation(int32_t masterQuestId, int32_t lottedQuestId);
    // What the next clear of the quest that is shown gives.
    void UpdateOffer();
    void HideQuestInformation();
    void SetAchivementRate(float rate);
    void ShowAchievement(bool isShown) { _achievementRateBase->SetActive(isShown); }

    Event<int32_t /*masterQuestId*/, int32_t /*lottedQuestId*/> OnDetails;
    QuestRewardList& Rewards() const { return *_rewardList; }

    void OnCreated() override;
    FIELDS(_achievementRateBase, AS(_achivementRateText, "achievementRateText"), _chapterNumberText,
           _currencies, _chapterTitleText, _panel, _waysOut, _characterIconImage, _balloon, _offer,
           _questDescriptionText, _rewardList, _detailsButton, _payMarkParent, _payMarkText, _payMarkIcon);

  private:
    void ShowPayMark(const QuestRow& quest);
    void ShowCharacterIcon(int32_t characterIconId);

    Ref<SceneObject> _currencies, _achievementRateBase, _panel, _waysOut, _balloon, _offer, _payMarkParent;
    Ref<UITextReference> _achivementRateText, _chapterNumberText, _chapterTitleText, _questDescriptionText,
        _payMarkText;
    Ref<AssetImage> _characterIconImage, _payMarkIcon;
    Ref<QuestRewardList> _rewardList;
    Ref<UIButton> _detailsButton;

    QuestCharacterFeedPlayer _questCharacterFeedPlayer;
    RoutineSlot _typing;
    int32_t _masterQuestId = 0, _lottedQuestId = 0;
};

}
