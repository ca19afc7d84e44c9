#pragma once

#include <optional>
#include <string>

#include "network/records/Chat.h"
#include "platform/core/Routine.h"

namespace Tovanel::UI::GroupWordCheck {

// Has the servers check a name or a comment, with touches blocked. It gives the text as they have filtered
// it, or none after telling the player why not.
Platform::Routine<std::optional<std::string>> WordCheckRoutine(std::string source,
                                                               Types::SystemWordCheckCategory category);

}
