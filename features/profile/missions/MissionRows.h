/*
 * Declares the rows of the mission lists, one for a group and one for a single mission. Each keeps
 * the record that was last set and answers questions about itself from it. The list sets the
 * delegates and calls SetInfo, again for each new state of the record. After that a group's row
 * follows its schedule by itself, and a mission's row fills its reward card once it is active.
 */
#pragma once

#include "features/profile/missions/MissionSchedule.h"
#include "features/rewards/RewardCardView.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UIButton.h"
#include "world/ecs/components/MissionRecord.h"

namespace Tovanel::UI {

// Rounded down.
std::string AchievementRateText(float rate);

// A group of missions in its list. An event's follows the clock.
class MissionListGroupView final : public Component {
  public:
    // The row takes no other click until the routine has ended.
    Delegate<Routine<>(int32_t masterMissionGroupId)> OnClickEntry;

    // A group that the master data does not have is logged, and the row stays unchanged.
    void SetInfo(World::IMissionGroupRecord& record);

    int32_t MasterMissionGroupId() const { return _record.MasterMissionGroupId; }
    // A group with 0 of 0 missions counts as achieved.
    bool IsAchieved() const { return _record.ClearCount == _record.MissionCount; }
    bool CanReceiveReward() const { return _record.CanReceiveReward; }
    // Whether it counts for receiving everything at once.
    bool IsAcceptable() const;

    void OnCreated() override;
    void OnUpdate() override;

    FIELDS(_titleText, _scheduleText, AS(_acheivementRateText, "rateText"), _gauge, _iconImage, _badge,
           _button, _look);

  private:
    // In the unit of Clock::GameTime.
    static constexpr double IntervalTime = 1;

    // Also sets the button and the grey look, so it is needed for groups without a schedule too.
    void UpdateScheduleText();
    Routine<> OnClickButton();

    Ref<TextElement> _titleText, _scheduleText, _acheivementRateText;
    Ref<Gauge> _gauge;
    Ref<AssetImage> _iconImage;
    Ref<SceneObject> _badge;
    Ref<UIButton> _button;
    Ref<CanvasGroup> _look;

    World::MissionGroupRecord _record;
    // Open from the start, so that a group without a schedule takes clicks.
    MissionSchedule::Phase _phase = MissionSchedule::Phase::Open;
    double _nextRefreshTime = 0;
};

// One mission with its progress and its reward.
class MissionListItemView final : public Component {
  public:
    // The row has hidden itself by then.
    Delegate<void(MissionListItemView&)> OnClickReceiveRewardButton;
    // Not called for a card without a model.
    Delegate<void(const std::shared_ptr<ItemModel>&)> OnClickRewardCard;

    // For the mission that it already shows, the reward card is left alone.
    void SetInfo(World::IMissionRecord& record, bool isReceiveBlocked);
    void ApplyReceiveBlock(bool isReceiveBlocked);
    void SetNewMarkVisible(bool visible) { _newMark->SetActive(visible); }

    const World::MissionRecord& Record() const { return _record; }

    void OnCreated() override;
    void OnEnabled() override;

    FIELDS(AS(_acheivementConditionText, "conditionText"), AS(_progressNumberText, "progressText"), _gauge,
           _clearStamp, _newMark, _button, AS(_rewardCardView, "rewardCard"), _categoryImage);

  private:
    void OnClickButton();
    Routine<> ShowReward();

    Ref<TextElement> _acheivementConditionText, _progressNumberText;
    Ref<Gauge> _gauge;
    Ref<SceneObject> _clearStamp, _newMark;
    Ref<UIButton> _button;
    Ref<RewardCardView> _rewardCardView;
    Ref<Image> _categoryImage;

    World::MissionRecord _record;
    // True only once ShowReward has come to its end; set back when another mission moves in.
    bool _showsReward = false;
    RoutineSlot _rewardSetup;
};

}
