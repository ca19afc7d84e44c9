#pragma once

#include "world/ecs/components/DropInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

// What a defeated creature leaves: the treasure first, then the experience.
struct DropMediator : NetworkMediator {
    Event<const TreasureDropInfo&> NotifyDropTreasure;
    Event<const ExpDropInfo&> NotifyDropExp;
};

}
