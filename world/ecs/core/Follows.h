#pragma once

#include "world/ecs/core/Engine.h"

// An engine overrides the hooks for some of its nodes and not for others.
#pragma clang diagnostic ignored "-Woverloaded-virtual"

namespace World {

// A base of the engines that want to hear of these nodes.
template <class... N>
class Follows : public INodeEngine<N>... {};

}
