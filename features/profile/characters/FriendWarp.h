#pragma once

#include <optional>
#include <string>

#include "network/records/Areas.h"
#include "platform/core/Delegate.h"
#include "platform/core/Routine.h"
#include "ui/framework/graph/Door.h"

namespace Tovanel::UI {

// Where another character is, as its profile tells.
struct Whereabouts {
    int64_t CharacterId = 0;
    bool IsLoggedIn = false;
    // The quest that it is on and, of a random one, that which was drawn.
    std::optional<int32_t> QuestId, LottedQuestId;

    // Names no quest that the map keeps secret.
    std::string Text() const;
};

// Following another character into its quest, or to its channel of the town.
namespace FriendWarp {

Types::TeleportByFriendWarpPattern PatternOf(std::optional<int32_t> targetQuestId,
                                             std::optional<int32_t> ownQuestId);

// With all its checks, questions and messages. True when the player is on the way. `expectTeleport` hears
// true before the servers are asked, and false again unless a quest's teleport is to be waited for.
Platform::Routine<bool> WarpRoutine(Whereabouts target, Door conditionWindow,
                                    Platform::Delegate<void(bool)> expectTeleport);

}

}
