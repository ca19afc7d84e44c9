#pragma once

#include "features/rewards/RewardItem.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/cards/CardViewBase.h"
#include "ui/cards/ItemModel.h"

namespace Tovanel::UI {

struct Gain;
struct RewardFace;

// The card of any reward, prize or ware: ui/cards/RewardCard. It is hidden until its icon has come. Of
// several set-ups the latest holds; one that lacks a master row logs that and leaves the card as it is.
//
//     Start(_card->SetupReward(ItemCategory::Ticket, 1, 3));
class RewardCardView : public CardViewBase,
                       public TakesPointerClick,
                       public TakesPointerDown,
                       public TakesPointerUp {
  public:
    Routine<> SetupReward(Types::ItemCategory rewardCategory, int32_t rewardId, int64_t rewardAmount,
                          bool firstObtained = false, bool levelUp = false);
    // With its marks, and the player's own record for the description.
    Routine<> SetupReward(RewardItem item);
    // A reward row of a quest, a job, a mission or a login bonus.
    template <class Row>
        requires requires(Row row) { row.RewardCategory; }
    Routine<> SetupReward(Row row, bool disableHeadInfomation = false) {
        co_await SetupReward(row.RewardCategory, int32_t(row.RewardId), row.RewardAmount);
        if (disableHeadInfomation) DisableHeadInformation();
    }
    // A JobLevelUpRewardInfo.
    template <class Info>
        requires requires(Info info) { info.IsItemLevelUp; }
    Routine<> SetupReward(const Info& info) {
        return SetupReward(info.ItemCategory, info.MasterId, info.Amount, info.IsFirstObtained,
                           info.IsItemLevelUp);
    }

    // The new mark, the kind and the rare badge.
    void DisableHeadInformation();
    void Release();

    bool Interactable() const { return bool(_itemModel); }
    // A press is a hold of one second.
    Event<const std::shared_ptr<ItemModel>&> OnClick, OnPress;

    void OnPointerClick(PointerEvent&) override;
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { _pressRoutine.Stop(); }

    FIELDS_AFTER(CardViewBase, _amountText, _levelUpImage, _newMarkImage, _rareBadgeImage, _rewardKindText,
                 _canvas);

  private:
    Routine<> Setup(Gain gain, bool levelUp, RewardItem::Record record);
    void ShowMarks(const RewardFace& face, const Gain& gain, bool levelUp);
    Routine<> Press();

    Ref<TextElement> _amountText;
    Ref<Image> _levelUpImage, _newMarkImage, _rareBadgeImage;
    Ref<TextElement> _rewardKindText;
    Ref<Canvas> _canvas;

    std::shared_ptr<ItemModel> _itemModel;
    int32_t _setups = 0;
    RoutineSlot _pressRoutine;
};

}
