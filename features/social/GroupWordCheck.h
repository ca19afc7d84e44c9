#pragma once

#include <optional>
#include <string>

#include "network/records/Chat.h"
#include "platform/core/Routine.h"

namespace Tovanel::UI::GroupWordCheck {

struct Words {
    // As the servers have filtered them, or else as they were written: they look again when these are saved.
    std::string Text;
    bool AreChecked = true;
};

// Has the servers check a name or a comment, with touches blocked. None where it is refused. The player is
// told why, and also where it could not be checked.
Platform::Routine<std::optional<Words>> WordCheckRoutine(std::string source,
                                                         Types::SystemWordCheckCategory category);

}
