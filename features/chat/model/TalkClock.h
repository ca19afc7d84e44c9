#pragma once

#include "network/GameTime.h"
#include "platform/frame/Clock.h"

namespace World {

// The servers' time in Unix milliseconds; the device's while a session begins or ends.
inline int64_t TalkNow() {
    const App::GameTime* const time = App::GameTime::Exists() ? App::GameTime::Get(false) : nullptr;
    return time && time->IsReady() ? time->Now() : Platform::Clock::UtcMilliseconds();
}

}
