#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Quests.h"
#include "world/mediators/Mediator.h"

namespace World {

// The window that offers to continue a quest.
struct KnockedOutWindowMediator : UIMediator {
    Event<int32_t /*questMasterId*/, std::optional<int32_t> /*remainCount*/,
          std::optional<int32_t> /*continueCountLimit*/, bool /*showContinueButton*/,
          const std::vector<Types::QuestContinueResource>&>
        NotifyShowKnockedOutWindow;
    Event<> NotifyHideKnockedOutWindow;
    // For trying the window out: whatever is going on, it offers to continue for nothing. Nothing uses it
    // yet.
    Event<> NotifyShowDebugKnockedOutWindow;
};

}
