/*
 * Carries all that a reward display needs, and separately the experience gained. Power and
 * collection bonus come as before and after, so a receiver can show the change without having kept
 * the old values.
 */
#pragma once

#include <vector>

#include "data/masterdata/Quests.h"
#include "network/records/Obtained.h"
#include "platform/core/Delegate.h"
#include "world/ecs/core/Sequencer.h"

namespace World {

struct RewardShowInfo {
    Types::ObtainedItemSet ObtainedItemSet{};
    int64_t BeforeOverallPower = 0;
    int64_t AfterOverallPower = 0;
    Types::CollectionBonus BeforeCollectionStatus{};
    Types::CollectionBonus AfterCollectionStatus{};
    // Not owned: the quest record must outlive the message.
    const Data::QuestTable::Quest* QuestData = nullptr;  // none for a mission's reward
    int32_t QuestGroupId = 0;
    Platform::Delegate<void()> OnHide;
    std::vector<Types::DisplayAvatarPassive> DisplayAvatarPassiveList;
};

struct RewardExpInfo {
    int64_t Exp = 0;
};

// A reward is to be shown, and its experience gained.
class RewardInvokeSequencer final : public Sequencer {
    void Setup() override;
};

}
