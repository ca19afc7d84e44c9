#pragma once

#include "features/rewards/RewardEffect.h"

namespace Tovanel::UI {

class AvatarPassiveNotificationView;
class StatusUpNotificationView;

// What an item has unlocked with the levels that it gained.
struct UpdateBonus {
    // Flags of StatusUpNotificationView::UpdateFlag.
    int32_t StatusUp = 0;
    std::vector<Types::DisplayAvatarPassive> AvatarPassives;
};

// Stands beside a reveal that no result window follows, and tells what the item has unlocked.
class CoRewardEffect final : public Component {
  public:
    // With an action there is a button for the item's description.
    static Routine<> DoGet(RewardEffect::Param param, RewardItem item,
                           Delegate<void()> onClickDescriptionAction = {});
    static Routine<> DoGetWeapon(RewardEffect::Param param, Types::ObtainedWeapon obtainedWeapon,
                                 Delegate<void()> onClickDescriptionAction = {});

    static UpdateBonus CheckStatus(const RewardItem& reward);

    FIELDS(_rewardEffect, _buttonDescription, _viewStatusUp, _viewAvatarPassive);

  private:
    void SetOnClickDescriptionAction(Delegate<void()> action);
    Routine<> DisplayUpdateBonusRoutine(UpdateBonus bonus);

    Ref<RewardEffect> _rewardEffect;
    Ref<UIButton> _buttonDescription;
    Ref<StatusUpNotificationView> _viewStatusUp;
    Ref<AvatarPassiveNotificationView> _viewAvatarPassive;

    RoutineHandle _notices;
};

}
