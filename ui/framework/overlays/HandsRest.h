#pragma once

#include "platform/core/Ref.h"
#include "platform/core/Routine.h"

namespace Platform {
class ScrollView;
}

namespace Tovanel::UI {

// What has just come under a finger that taps on was not meant by it: ends once no touch has begun for so
// many real seconds, or after a while all the same.
Platform::Routine<> HandsRest(double seconds = 0.5);
// With a TouchBlock until then.
Platform::Routine<> BlockUntilHandsRest(double seconds = 0.5);
// For what changes by itself: nothing else comes under a finger then, and nothing halts the list.
Platform::Routine<> ListRests(Platform::Ref<Platform::ScrollView> list);

}
