/*
 * Finds points on a chain of cubic Bézier curves, each given an equal share of the time.
 */
#include "foundation/numbers/Spline.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/ComponentFields.h"

namespace Foundation::inline Splines {

COMPONENT(Spline);

glm::vec3 Spline::GetPoint(float t) const {
    if (NodeCount() < 1) return points.empty() ? glm::vec3(0) : points.front();
    float time = reversed ? 1 - t - timeOffset : t + timeOffset;
    // 1 is the end of the way, not its beginning.
    if (time > 1) time = std::fmod(time, 1.f);
    // Reversed with an offset of 0.25, t = 1 gives -0.25, which wraps to 0.75.
    if (time < 0 && reversed) time = std::fmod(time, 1.f) + 1;
    if (std::isnan(time)) return points.front();
    const float at = std::clamp(time, 0.f, 1.f) * float(NodeCount());
    // With 7 points, time 0.75 gives 1.5: halfway along curve 1, points 3 to 6. The limit keeps
    // time 1 on the last curve.
    const int curve = std::min(int(at), NodeCount() - 1);
    const glm::vec3* const p = &points[size_t(curve) * 3];
    const float l = at - float(curve), m = 1 - l;
    return m * m * m * p[0] + 3 * m * m * l * p[1] + 3 * m * l * l * p[2] + l * l * l * p[3];
}

}
