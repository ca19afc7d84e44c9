/*
 * Finds the emote for a harvesting method through TryGet, and turns a miss into a logged error and
 * -1.
 */
#include "data/masterdata/Harvesting.h"

#include "platform/core/Log.h"

namespace Data {

int32_t CollectMethodEmotionTable::Get(Types::CollectMethod collectMethod) const {
    if (const int32_t* const found = TryGet(collectMethod)) return *found;
    Platform::Log::Error("Failed to load CollectMethod key: " + Platform::NameOf(collectMethod));
    return -1;
}

}
