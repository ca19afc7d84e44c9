/*
 * Draws bands of triangles that face the camera along points of the world. Both renderers give
 * their points to DrawBand, which makes corners and indices afresh for each call and adds them to
 * the loose list of the pass. A line's points are set from outside, while a trail gathers its own
 * in each late update, in two lists that run side by side with the oldest first.
 */
#include "platform/drawing/LineRenderer.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <span>

#include "platform/core/VectorRules.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/materials/Material.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

namespace {

// The width is added on each axis, half of it to either side, since the band may turn any way
// around its points. Points at x 0 and 4 with width 1 give centre 2 and size 5.
Bounds3 BoundsOf(std::span<const glm::vec3> points, float width) {
    if (points.empty()) return {};
    glm::vec3 min = points[0], max = min;
    for (const glm::vec3& point : points) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return {(min + max) * 0.5f, max - min + width};
}

// Two corners for each point, to both sides as the camera sees them.
void DrawBand(std::span<const glm::vec3> points, float startWidth, float endWidth,
              const Asset<Material>& look, CameraPass& pass) {
    static const int32_t colorId = Id("_Color");
    const uint32_t color =
        look && look->Has(colorId) ? 0xffffffff : DrawList::Pack(look ? look->GetColor(colorId) : Color(1));
    std::vector<DrawList::Vertex> corners;
    std::vector<uint32_t> triangles;
    glm::vec3 side{0};
    // Relies on PartCount, which offers no part below two points; a single point would make the
    // division below 0 by 0.
    const float last = float(points.size() - 1);
    for (size_t i = 0; i < points.size(); ++i) {
        // Taken from the former point to the next, so that the band bends evenly at inner points;
        // at both ends the point itself stands in for the missing neighbour.
        const glm::vec3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        const View& view = pass.View();
        const glm::vec3 sight = pass.From().orthographic ? view.Forward : points[i] - view.Eye;
        // Where points lie on one another the band goes on as it came.
        if (const glm::vec3 across = Normalize(glm::cross(sight, along)); across != glm::vec3(0))
            side = across;
        const float part = float(i) / last;
        // With widths 1 and 0 and three points, the middle one has part 0.5, so its corners lie
        // 0.25 to each side.
        const glm::vec3 half = side * (startWidth + (endWidth - startWidth) * part) * 0.5f;
        corners.push_back({points[i] - half, {part, 0}, color});
        corners.push_back({points[i] + half, {part, 1}, color});
        if (i == 0) continue;
        const uint32_t first = uint32_t(i) * 2 - 2;
        for (const uint32_t corner : {0, 1, 3, 0, 3, 2}) triangles.push_back(first + corner);
    }
    pass.Loose().Add(corners, triangles,
                     {.Picture = look ? look->MainTexture() : nullptr, .Look = look.Shared()});
}

}

COMPONENT(LineRenderer);
COMPONENT(TrailRenderer);

Bounds3 LineRenderer::WorldBounds() const { return BoundsOf(points, std::max(startWidth, endWidth)); }

void LineRenderer::Draw(int, CameraPass& pass) {
    DrawBand(points, startWidth, endWidth, FirstMaterial(), pass);
}

void TrailRenderer::OnLateUpdate() {
    const double now = Clock::GameTime();
    const glm::vec3 place = Object().WorldPosition();
    // Finds the first time later than the limit, which needs the times in rising order. At time 10
    // with 0.5 seconds, a point from 9.5 goes and one from 9.6 stays.
    const auto gone = std::upper_bound(_times.begin(), _times.end(), now - seconds) - _times.begin();
    _times.erase(_times.begin(), _times.begin() + gone);
    _points.erase(_points.begin(), _points.begin() + gone);
    // The newest point stays with the object until the next step is long enough.
    const size_t count = _points.size();
    // Measured from the last point that is fixed, not from the newest, which moves along and would
    // hold a slow object back for ever. With steps of 0.04 from 0 and a smallest step of 0.1, the
    // newest point moves to 0.08, and 0.12 begins another.
    if (count > 1 && glm::distance(_points[count - 2], place) < smallestStep) {
        _points.back() = place;
        _times.back() = now;
    } else {
        _points.push_back(place);
        _times.push_back(now);
    }
}

void TrailRenderer::OnDisabled() {
    Renderer::OnDisabled();
    // Otherwise a trail switched on again elsewhere could stretch from its old place to the new
    // one.
    _points.clear();
    _times.clear();
}

Bounds3 TrailRenderer::WorldBounds() const { return BoundsOf(_points, std::max(startWidth, endWidth)); }

void TrailRenderer::Draw(int, CameraPass& pass) {
    // The widths change places because the points begin at the oldest, while startWidth belongs to
    // the object's end.
    DrawBand(_points, endWidth, startWidth, FirstMaterial(), pass);
}

}
