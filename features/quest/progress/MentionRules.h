#pragma once

#include <algorithm>

#include "data/masterdata/Missions.h"

namespace World {

// Whether the guide speaks when something has happened this often: at every n-th time, so many times at most.
inline bool CheckTriggerCount(int32_t count, const Data::MentionTable::Mention& mention) {
    const int32_t every = std::max(mention.TriggerCount, 1);
    return count % every == 0 &&
           (mention.TriggerLimitCount < 1 || count / every <= mention.TriggerLimitCount);
}

}
