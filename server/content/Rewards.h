#pragma once

#include "platform/core/Result.h"

namespace Server {

// Fails where the master rows promise a reward that there is not. Only the build asks.
Platform::Result<> CheckRewards();

}
