#pragma once

#include <memory>

#include "data/masterdata/Quests.h"
#include "features/rewards/RewardItem.h"

namespace World {

// A grant on its way through the reveal and the result window. It is known by its address.
struct RewardViewInfo {
    std::vector<Tovanel::UI::RewardItem> RewardItems;
    int64_t BeforeOverallPower = 0, AfterOverallPower = 0;
    Types::CollectionBonus BeforeCollectionStatus, AfterCollectionStatus;
    // Null for what is no quest's reward.
    const Data::QuestTable::Quest* QuestData = nullptr;
    std::vector<Types::DisplayAvatarPassive> DisplayAvatarPassiveList;
};

using RewardViewInfoPtr = std::shared_ptr<const RewardViewInfo>;

}
