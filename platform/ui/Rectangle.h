#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>
#include <span>

#include "platform/core/Bounds.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/core/Rect.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

class Camera;

ENUM(Edge, (Left, 0), (Right, 1), (Top, 2), (Bottom, 3));

// The place of an object on a canvas. Its anchors are fastened to the rectangle of the parent, from 0, 0 at
// the lower left to 1, 1; its size is that of the area between them plus a difference. All of it follows at
// once from what is set here and above, also in a created hook.
class Rectangle final : public Component, public PlaceRule {
  public:
    static constexpr int Order = -1000;

    const glm::vec2& AnchorMin() const { return _anchorMin; }
    const glm::vec2& AnchorMax() const { return _anchorMax; }
    void SetAnchors(const glm::vec2& min, const glm::vec2& max);
    void SetAnchorMax(const glm::vec2& max) { SetAnchors(_anchorMin, max); }
    // Where in the rectangle the object itself is.
    const glm::vec2& Pivot() const { return _pivot; }
    void SetPivot(const glm::vec2& pivot);
    // From the middle of the anchors, weighed by the pivot, to the pivot.
    glm::vec2 AnchoredPosition() const { return _position; }
    void SetAnchoredPosition(const glm::vec2& position) { SetAnchoredPlace({position, _position.z}); }
    const glm::vec3& AnchoredPlace() const { return _position; }
    void SetAnchoredPlace(const glm::vec3& position);
    const glm::vec2& SizeDelta() const { return _sizeDelta; }
    void SetSizeDelta(const glm::vec2& delta);

    // What follows from these. Own is seen from the pivot.
    glm::vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Rect Own() const;
    void SetSize(const glm::vec2& size);
    void SetWidth(float width);
    void SetHeight(float height);

    // From the anchors to the corners.
    glm::vec2 OffsetMin() const { return AnchoredPosition() - _sizeDelta * _pivot; }
    glm::vec2 OffsetMax() const { return AnchoredPosition() + _sizeDelta * (1.0f - _pivot); }
    void SetOffsetMin(const glm::vec2& offset);
    void SetOffsetMax(const glm::vec2& offset);
    // Fastens both sides of this direction to one edge of the parent.
    void SetInset(Edge edge, float inset, float size);

    // From the lower left corner, clockwise.
    std::array<glm::vec3, 4> WorldCorners() const;

    glm::vec3 LocalPosition() override;
    void PutAt(const glm::vec3& localPosition) override;
    void OnParentChanged() override;
    void OnAnimated() override { Object().PlaceChanged(); }

    FIELDS(_anchorMin, _anchorMax, _pivot, _position, AS(_sizeDelta, "size"));

  private:
    friend class CanvasTree;

    const Rectangle* Above() const;
    glm::vec2 AnchorPoint(const Rectangle& above) const;

    glm::vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    glm::vec3 _position{0, 0, 0};
    glm::vec2 _sizeDelta{100, 100};

    glm::vec2 _size{};               // good while the object's place is
    std::optional<glm::vec2> _told;  // the size that others were last told of
};

// Where in the rectangle, from its pivot, a point of the screen is: none when the camera looks past its
// plane. No camera means an overlay canvas.
std::optional<glm::vec2> ScreenToLocal(const Rectangle& rectangle, const glm::vec2& point,
                                       const Camera* camera);
bool Contains(const Rectangle& rectangle, const glm::vec2& point, const Camera* camera);

// The box around these, in the places of another object. Of none it has no size.
Bounds3 BoundsFrom(const SceneObject& from, std::span<const Rectangle* const> rectangles);

}
