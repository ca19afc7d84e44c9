#pragma once

#include "platform/core/Color.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace Platform {

// A light as its area authored it. Surfaces get their light from global values that the area's settings make
// of it.
class Light : public Component {
  public:
    bool directional = true;
    Color color{1, 1, 1, 1};
    float intensity = 1;
    FIELDS(directional, color, intensity);
};

}
