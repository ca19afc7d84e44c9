#pragma once

#include "network/ServerTime.h"
#include "platform/frame/Clock.h"

namespace World {

// The servers' time in Unix milliseconds; the device's while a session begins or ends.
inline int64_t TalkNow() { return App::TryServerNow().value_or(Platform::Clock::UtcMilliseconds()); }

// How far that may be from the times that posts bear, in milliseconds.
inline constexpr int64_t ClocksDiffer = 1000;

}
