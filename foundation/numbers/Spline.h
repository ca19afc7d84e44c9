#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace Foundation::inline Splines {

using namespace Platform;

ENUM(ControlPointMode, (Free, 0), (Aligned, 1), (Mirrored, 2));

// An authored way of Bézier curves: each has four points, the last of which is the first of the next.
class Spline : public Component {
  public:
    // The point at a time from 0 to 1, in the object's own space.
    glm::vec3 GetPoint(float t) const;
    int NodeCount() const { return (int(points.size()) - 1) / 3; }

    std::vector<glm::vec3> points;
    std::vector<ControlPointMode> modes;
    bool loop = false;
    bool reversed = false;
    float timeOffset = 0;
    FIELDS(points, modes, loop, reversed, timeOffset);
};

}
