#pragma once

#include "world/ecs/core/Engine.h"

namespace World {

// Builds entities that are data and nothing else. It does not look whether the id has one already.
class PlainFactory : public Factory {
  public:
    using Factory::Factory;

  protected:
    // One node, and one object that is all these components.
    template <class N, class... Components>
    N& BuildPlain(int64_t id) {
        struct All final : Implementer, Components... {};
        return Need(nodesDB.BuildEntity<Descriptor<N>, All>(id));
    }
};

}
