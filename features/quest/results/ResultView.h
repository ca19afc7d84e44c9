/*
 * Declares the window that sums up a reward. Show starts DoOperation, which takes the reward info
 * through the routine and may be replaced by a subclass. OnCloseTriggered leaves only a flag for
 * the window to read, and the item detail popup asks for its item through GetItemModel.
 */
#pragma once

#include "data/events/GameEvents.h"
#include "features/quest/results/TextEffect.h"
#include "features/rewards/RewardCardView.h"
#include "features/rewards/RewardViewInfo.h"
#include "ui/cards/ItemModel.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UITextReference.h"
#include "world/hud/notices/AvatarPassiveNotificationView.h"
#include "world/hud/notices/StatusUpNotificationView.h"

namespace Tovanel::UI {

// Sums a reward up: the overall power before and after, card after card, and what has grown by them.
class ResultView : public ModalWindowViewBase, public ICloseTriggerReceiver, public IItemDetailPopupLookup {
  public:
    // Returns without waiting, and drops what Start hands back, so a caller cannot await the end
    // of the summary from here.
    void Show(World::RewardViewInfoPtr rewardViewInfo) { Start(DoOperation(std::move(rewardViewInfo))); }

    bool IsInitialized() const override { return _isInitialized; }
    // Null as long as no item has been stored. The caller gets shared ownership, so its item lives
    // on when _itemModel is replaced.
    std::shared_ptr<UI::ItemModel> GetItemModel() override { return _itemModel; }

    void OnCreated() override;
    // It closes once all could be read.
    void OnCloseTriggered() override { _requestClose = true; }

    // The string in AS differs from the member's own name, so keep it as it is when a member is
    // renamed.
    FIELDS_AFTER(ModalWindowViewBase, _closeButton, _rewardCardParent, _rewardCardTemplate, _noReward,
                 AS(_statusUpNotificationView, "statusUpNotice"),
                 AS(_avatarPassiveNotificationView, "avatarPassiveNotice"),
                 AS(_synthesisBeforeText, "powerBefore"), AS(_synthesisAfterText, "powerAfter"),
                 AS(_synthesisUpObject, "powerChange"), _textEffect,
                 AS(_toItemDetailPopupTransition, "toItemDetailPopup"));

  protected:
    // Show is not virtual, so this is the place for a subclass to change what the window does.
    virtual Routine<> DoOperation(World::RewardViewInfoPtr info);

  private:
    Routine<> DoShowRewardCards(World::RewardViewInfoPtr info);
    Routine<> CountPowerUp(int64_t before, int64_t after);
    void ShowStatusUp(const World::RewardViewInfo& info);
    void OnClickRewardCardView(const std::shared_ptr<UI::ItemModel>& model);
    bool OnQuestCompleted(Events::QuestCompletedEvent& completed);

    Ref<UIButton> _closeButton;
    Ref<SceneObject> _rewardCardParent, _noReward, _synthesisUpObject;
    Asset<RewardCardView> _rewardCardTemplate;
    Ref<StatusUpNotificationView> _statusUpNotificationView;
    Ref<AvatarPassiveNotificationView> _avatarPassiveNotificationView;
    Ref<UITextReference> _synthesisBeforeText, _synthesisAfterText;
    Ref<TextEffect> _textEffect;
    UITransitionDestination _toItemDetailPopupTransition;

    std::shared_ptr<UI::ItemModel> _itemModel;
    // A request to close may come at any time after Show, which is why it is kept here and not
    // acted on in OnCloseTriggered.
    bool _isInitialized = false, _requestClose = false;
};

}
