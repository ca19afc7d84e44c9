#pragma once

#include "network/records/Areas.h"
#include "world/ecs/core/Factory.h"

namespace World {

class Warp;

// Gives a warp point its line or its button.
class WarpViewFactory final : public Factory {
  public:
    using Factory::Factory;

    // An unknown type gets no view.
    void BuildView(Warp& warp, Types::WarpPointType warpPointType) const;

    // Whether warping is closed just now, which new views show like those that are there.
    bool DisplayNoEntry = false;
};

}
