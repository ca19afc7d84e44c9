#pragma once

#include <optional>

#include "network/records/Quests.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/PlayerState.h"

namespace World {

enum class Admission {
    Task,
    Refused,      // as may happen in play
    Unsupported,  // nobody should have asked: worth a line in the log
};

// Whether a command becomes a task just now.
Admission Admit(PlayerCommandType command, PlayerState state, bool isShowingMenu,
                std::optional<Types::QuestState> questState);

}
