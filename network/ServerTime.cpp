#include "network/ServerTime.h"

#include "network/GameTime.h"
#include "platform/core/Error.h"

namespace App {

int64_t ServerNow() { return Platform::Need(GameTime::Get(true)).Now(); }

std::optional<int64_t> TryServerNow() {
    const GameTime* const time = GameTime::Get(false);
    return time && time->IsReady() ? std::optional(time->Now()) : std::nullopt;
}

}
