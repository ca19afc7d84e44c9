#pragma once

#include <glm/vec2.hpp>

#include "platform/core/Delegate.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

// Rectangles whose size follows from what they hold. An axis is 0 for the width and 1 for the height; the
// width is settled before anybody is asked for a height.
namespace Platform {

class Rectangle;

// How long a rectangle would like to be; below 0 is no opinion.
struct SizeWish {
    float Min = -1;        // it is never made shorter
    float Preferred = -1;  // where there is room
    float Flexible = -1;   // its share of what room is left
    bool Fixed = false;    // it is not stretched across its row or column
};

// A component that has such wishes for its object. Of several the highest priority decides, then the largest.
class WishesSize {
  public:
    virtual SizeWish Wish(int axis) = 0;
    virtual int WishPriority() const { return 0; }

  protected:
    ~WishesSize() = default;
};

// The wishes of all its components.
SizeWish WishOf(const SceneObject& object, int axis);
glm::vec2 PreferredSize(const SceneObject& object);

// Sizes and places below the root are final when this returns, also within an update.
void LayoutNow(SceneObject& root);

// Lays out later in the frame, once, all that this object's size concerns.
void MarkForLayout(const SceneObject& object);

// Called once, when all sizes of the frame are final and nothing is drawn yet. Equal delegates are called
// once.
void AfterLayout(Delegate<void()> callback);

// Wishes as they are authored, for images and whatever else has none or others.
class LayoutElement final : public Component, public WishesSize {
  public:
    const glm::vec2& Min() const { return _min; }
    void SetMin(const glm::vec2& size) { Set(_min, size); }
    void SetPreferred(const glm::vec2& size) { Set(_preferred, size); }
    const glm::vec2& Preferred() const { return _preferred; }
    void SetFlexible(const glm::vec2& share) { Set(_flexible, share); }
    // This long and no longer, whatever else is wished; below 0 is free.
    void SetFixed(int axis, float length);
    // Its share of what is left along the row or column above, whichever that is.
    float Growth() const { return _grow; }
    void SetGrowth(float share);
    // The group above leaves it where it is and keeps no room for it.
    bool IsIgnored() const { return _ignore; }
    void SetIgnored(bool ignored);

    SizeWish Wish(int axis) override;
    int WishPriority() const override { return 1; }
    void OnEnabled() override { MarkForLayout(Object()); }
    void OnDisabled() override { MarkForLayout(Object()); }
    void OnAnimated() override { MarkForLayout(Object()); }

    FIELDS(_min, _preferred, _flexible, _fixed, _grow, _ignore);

  private:
    void Set(glm::vec2& field, const glm::vec2& value);

    glm::vec2 _min{-1, -1}, _preferred{-1, -1}, _flexible{-1, -1}, _fixed{-1, -1};
    float _grow = 0;
    bool _ignore = false;
};

// Makes its rectangle as large as what it holds would like it to be: the text or the layout group beside it.
class FitToContents final : public Component {
  public:
    bool width = false;
    bool height = true;
    FIELDS(width, height);

    void OnEnabled() override { MarkForLayout(Object()); }
};

}
