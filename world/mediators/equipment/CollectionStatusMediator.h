#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// Every character's collection level.
struct CollectionStatusMediator : NetworkMediator {
    Event<int64_t /*characterUnitId*/, int64_t /*collectionLevel*/> NotifyCollectionLevelUpdate;
};

}
