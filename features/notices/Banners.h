#pragma once

#include "data/events/GameEvents.h"
#include "features/rewards/RewardCardView.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "ui/widgets/UIAnimation.h"

// What tells the player that the character has grown. Each Show ends when its banner has gone again; who
// stops one before that calls ForceHide.
namespace Tovanel::UI {

// Comes in, stays and goes, by the states "Show" and "Hide".
class NotificationBanner : public Component {
  public:
    void ForceHide();

    FIELDS(_animation, _showDuration);

  protected:
    Animation Appear();
    Routine<> Disappear();
    float ShowDuration() const { return _showDuration; }

  private:
    Ref<UIAnimation> _animation;
    float _showDuration = 1.5f;
};

// The new level, with the job unless it is the novice's.
class PlayerJobLevelUpNotificationView final : public NotificationBanner {
  public:
    Routine<> Show(int32_t level, int32_t masterJobId);

    FIELDS_AFTER(NotificationBanner, _currentLevel, _jobName, _jobIcon);

  private:
    Ref<TextElement> _currentLevel, _jobName;
    Ref<Image> _jobIcon;
};

// What a level has brought, as many cards to a page as it has.
class PlayerJobLevelUpRewardNotificationView final : public NotificationBanner {
  public:
    Routine<> Show(std::vector<Events::JobLevelUpRewardInfo> rewards);

    FIELDS_AFTER(NotificationBanner, _rewardCanvasGroup, _rewardCardViews);

  private:
    Routine<> SetupPage(std::span<const Events::JobLevelUpRewardInfo> rewards);
    // From the middle to their places.
    void SpreadCards(double seconds);

    Ref<CanvasGroup> _rewardCanvasGroup;
    std::vector<Ref<RewardCardView>> _rewardCardViews;
};

// Counts the overall power up. A loss is not shown.
class OverallPowerStatusNotificationView final : public NotificationBanner {
  public:
    void Set(int64_t before, int64_t after) {
        _beforeOverallPower = before;
        _afterOverallPower = after;
    }
    bool AbleToShow() const { return _beforeOverallPower < _afterOverallPower; }
    Routine<> Show();

    FIELDS_AFTER(NotificationBanner, _beforeScoreText, _currentScoreText, _increaseAnimationDuration,
                 _increaseAnimationDurationStartInterval);

  private:
    Ref<TextElement> _beforeScoreText, _currentScoreText;
    float _increaseAnimationDuration = 1, _increaseAnimationDurationStartInterval = 0.1f;

    int64_t _beforeOverallPower = 0, _afterOverallPower = 0;
};

}
