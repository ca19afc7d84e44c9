/*
 * Carries the job and the player's level in it to the reward list window.
 */
#pragma once

#include <cstdint>

namespace Tovanel::UI {

// TransitionToJobRewardListWindow, into ui/menus/JobRewardList.
struct JobRewardOrder {
    int32_t MasterJobId = 0, CurrentLevel = 0;
};
struct IJobRewardOrderGet {
    virtual JobRewardOrder GetJobRewardOrder() = 0;
};

}
