/*
 * Works out the size and place of a rectangle from its anchors, pivot, position and size
 * difference, and translates between screen, world and its own plane. The setters store values and
 * report the place as changed; LocalPosition() later derives the place and, on the way, _size.
 * Size() therefore asks the object for its place before it reads _size, and Own(), the corners and
 * the hit tests go through Size(). Setters for offsets, insets and sizes are rewritten into the
 * basic ones.
 */
#include "platform/ui/Rectangle.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/gtc/matrix_inverse.hpp>

#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/Layout.h"

namespace Platform {

COMPONENT(Rectangle);

namespace {

template <class T>
bool Change(T& field, const T& value) {
    // An equal value reports no change, which spares the object and the layout needless work.
    if (field == value) return false;
    field = value;
    return true;
}

}

void Rectangle::SetAnchors(const glm::vec2& min, const glm::vec2& max) {
    const bool changed = Change(_anchorMin, min);
    // The second Change() stands first, as the other way round a changed minimum would keep the
    // maximum from being stored.
    if (Change(_anchorMax, max) || changed) Object().PlaceChanged();
}
void Rectangle::SetPivot(const glm::vec2& pivot) {
    if (Change(_pivot, pivot)) Object().PlaceChanged();
}
void Rectangle::SetAnchoredPlace(const glm::vec3& position) {
    if (Change(_position, position)) Object().PlaceChanged();
}
void Rectangle::SetSizeDelta(const glm::vec2& delta) {
    if (!Change(_sizeDelta, delta)) return;
    Object().PlaceChanged();
    MarkForLayout(Object());
}

const Rectangle* Rectangle::Above() const {
    const SceneObject* const parent = Object().Parent();
    return parent ? parent->Get<Rectangle>() : nullptr;
}

// Seen from the parent's pivot.
glm::vec2 Rectangle::AnchorPoint(const Rectangle& above) const {
    // In a parent 200 wide with its pivot at 0.5, anchors at 1 give 200 * (1 - 0.5) = 100. The
    // parent's _size is taken as it stands, without the refresh that Size() makes.
    return above._size * (glm::mix(_anchorMin, _anchorMax, _pivot) - above._pivot);
}

glm::vec3 Rectangle::LocalPosition() {
    const Rectangle* const above = Above();
    if (!above) {
        const Canvas* const canvas = Object().Get<Canvas>();
        // With no rectangle above there is nothing to add the difference to, so it is the size
        // itself, unless a canvas takes the screen's.
        _size = canvas && canvas->FillsScreen() ? canvas->ScreenArea() : _sizeDelta;
        return _position;
    }
    // A parent 300 wide, anchors from 0 to 1 and a difference of -20 make 280.
    _size = above->_size * (_anchorMax - _anchorMin) + _sizeDelta;
    return _position + glm::vec3(AnchorPoint(*above), 0);
}

// The inverse of LocalPosition(). It writes _position without reporting a change, unlike
// SetAnchoredPlace().
void Rectangle::PutAt(const glm::vec3& localPosition) {
    const Rectangle* const above = Above();
    _position = above ? localPosition - glm::vec3(AnchorPoint(*above), 0) : localPosition;
}

glm::vec2 Rectangle::Size() const {
    // Called for its effect on _size; the position itself is dropped.
    Object().LocalPosition();
    return _size;
}

Rect Rectangle::Own() const {
    const glm::vec2 size = Size();
    return {-_pivot.x * size.x, -_pivot.y * size.y, size.x, size.y};
}

// Size less difference is the part that comes from the anchors. If that is 300, a wish for 250
// becomes a difference of -50.
void Rectangle::SetSize(const glm::vec2& size) { SetSizeDelta(size - (Size() - _sizeDelta)); }
void Rectangle::SetWidth(float width) { SetSize({width, Height()}); }
void Rectangle::SetHeight(float height) { SetSize({Width(), height}); }

void Rectangle::SetOffsetMin(const glm::vec2& offset) {
    // Taken before the setters run, as they alter what OffsetMin() returns. With the pivot at 0.5,
    // moving the lower left by 10 takes 10 from the size and adds 5 to the position, so the upper
    // right stays.
    const glm::vec2 change = offset - OffsetMin();
    SetSizeDelta(_sizeDelta - change);
    SetAnchoredPosition(AnchoredPosition() + change * (1.0f - _pivot));
}
void Rectangle::SetOffsetMax(const glm::vec2& offset) {
    const glm::vec2 change = offset - OffsetMax();
    SetSizeDelta(_sizeDelta + change);
    SetAnchoredPosition(AnchoredPosition() + change * _pivot);
}

void Rectangle::SetInset(Edge edge, float inset, float size) {
    const int axis = edge == Edge::Top || edge == Edge::Bottom;
    const bool end = edge == Edge::Right || edge == Edge::Top;
    glm::vec2 min = _anchorMin, max = _anchorMax, delta = _sizeDelta, position = _position;
    min[axis] = max[axis] = end ? 1.0f : 0.0f;
    delta[axis] = size;
    // The position leads from the edge to the pivot. From the right, with inset 10, size 40 and
    // pivot 0.5, it is -30, and the rectangle reaches from -50 to -10.
    position[axis] = end ? -inset - size * (1 - _pivot[axis]) : inset + size * _pivot[axis];
    SetAnchors(min, max);
    SetSizeDelta(delta);
    SetAnchoredPosition(position);
}

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
    const Rect own = Own();
    const SceneObject& object = Object();
    return {object.ToWorld({own.XMin(), own.YMin(), 0}), object.ToWorld({own.XMin(), own.YMax(), 0}),
            object.ToWorld({own.XMax(), own.YMax(), 0}), object.ToWorld({own.XMax(), own.YMin(), 0})};
}

void Rectangle::OnParentChanged() {
    for (TakesGroupChange* taker : Object().GetAll<TakesGroupChange>()) taker->OnCanvasGroupChanged();
}

std::optional<glm::vec2> ScreenToLocal(const Rectangle& rectangle, const glm::vec2& point,
                                       const Camera* camera) {
    // The world of overlay canvases is the screen.
    const Ray ray = camera ? camera->Ray(point) : Ray{{point, 0}, {0, 0, 1}};
    const glm::mat4 toLocal = glm::affineInverse(rectangle.Object().WorldMatrix());
    const glm::vec3 from = toLocal * glm::vec4(ray.Origin, 1), way = toLocal * glm::vec4(ray.Direction, 0);
    // Where the ray meets z = 0 of the rectangle. A ray along the plane divides by 0, and the
    // check for a finite number catches both infinity and NaN. On an overlay the plane may lie on
    // either side of the ray's start, so a negative distance counts there.
    const float distance = -from.z / way.z;
    if (!std::isfinite(distance) || (camera && distance < 0)) return std::nullopt;
    return glm::vec2(from + way * distance);
}

bool Contains(const Rectangle& rectangle, const glm::vec2& point, const Camera* camera) {
    const auto local = ScreenToLocal(rectangle, point, camera);
    return local && rectangle.Own().Contains(*local);
}

Bounds3 BoundsFrom(const SceneObject& from, std::span<const Rectangle* const> rectangles) {
    // Otherwise the infinite starting values would add up to a NaN centre.
    if (rectangles.empty()) return {};
    const glm::mat4 toLocal = glm::affineInverse(from.WorldMatrix());
    glm::vec3 min(INFINITY), max(-INFINITY);
    for (const Rectangle* rectangle : rectangles) {
        for (const glm::vec3& corner : rectangle->WorldCorners()) {
            const glm::vec3 local = toLocal * glm::vec4(corner, 1);
            min = glm::min(min, local);
            max = glm::max(max, local);
        }
    }
    return {(min + max) * 0.5f, max - min};
}

}
