#pragma once

#include <optional>
#include <string>

#include "network/records/Chat.h"
#include "world/mediators/Mediator.h"

namespace World {

using WordCheckResponse =
    Delegate<void(Types::SystemWordCheckResultCode, const std::optional<std::string>& filteredWord)>;

// Asks whether a name or a post may stand. A refused word is a success that carries the reason.
struct WordCheckMediator : UIMediator {
    Query<void(const std::string& word, Types::SystemWordCheckCategory, WordCheckResponse, FailedResponse)>
        RequestWordCheck;
};

}
