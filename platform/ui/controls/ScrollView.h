#pragma once

#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Platform {

class ScrollBar;

// Elastic contents can be pulled beyond their ends and spring back.
ENUM(ScrollMovement, (Elastic, 0), (Clamped, 1));

// Moves its content behind its viewport, with a finger or by code. Whoever passes it the four drag events of
// another object scrolls with that.
class ScrollView : public Component,
                   public TakesPotentialDrag,
                   public TakesBeginDrag,
                   public TakesDrag,
                   public TakesEndDrag,
                   public TakesWheel {
  public:
    // After the updates of others.
    static constexpr int Order = 1000;

    Ref<Rectangle> content;
    OptionalRef<Rectangle> viewport;  // none: the own rectangle
    bool horizontal = false, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    OptionalRef<ScrollBar> horizontalBar, verticalBar;
    FIELDS(content, viewport, horizontal, vertical, movement, horizontalBar, verticalBar);

    // Once in a frame in which the content has moved, with the place below.
    Event<const glm::vec2&> ValueChanged;

    // 0 at left and bottom, 1 at right and top, beyond that while it is stretched. Contents that fit are at
    // 0.
    glm::vec2 NormalizedPosition() const;
    void SetHorizontalPosition(float position) { Put(0, position); }
    void SetVerticalPosition(float position) { Put(1, position); }

    // Canvas units in a second.
    const glm::vec2& Velocity() const { return _velocity; }
    void Stop() { _velocity = {}; }

    // For contents that change their size: moves them under the finger or while they coast.
    void ShiftContent(const glm::vec2& way);

    Rectangle* Viewport() const;

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(float notches) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

  protected:
    bool IsDragging() const { return _finger != 0; }
    // Where the content comes to rest, from where it is: back inside its ends.
    virtual glm::vec2 WayToRest() const { return WayInside({}); }
    // How far the content, moved by this, is beyond its ends, backwards.
    glm::vec2 WayInside(const glm::vec2& moved) const;

  private:
    // The content seen from the viewport; one that is smaller counts as large as that.
    Rect Seen() const;
    void Put(int axis, float position);
    void Coast(float seconds);
    void FollowBars();
    bool Scrolls(int axis) const { return axis ? vertical : horizontal; }

    int64_t _finger = 0;
    glm::vec2 _fingerStart{}, _contentStart{};
    glm::vec2 _velocity{}, _before{};
    std::optional<glm::vec2> _told;
    Subscription _bars[2];
};

// Snaps to whole pages, which lie side by side in its content.
class PageView final : public ScrollView {
  public:
    int PageCount() const;
    int CurrentPage() const;
    // Behind the last one, as large as the viewport.
    void Append(SceneObject& page);
    void GoTo(int page);

    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(float notches) override { GoTo(CurrentPage() + (notches < 0 ? 1 : -1)); }

    FIELDS_AFTER(ScrollView);

  protected:
    glm::vec2 WayToRest() const override;

  private:
    int _page = 0;
};

}
