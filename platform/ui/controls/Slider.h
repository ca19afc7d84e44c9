#pragma once

#include "platform/core/Enum.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/Selectable.h"

namespace Platform {

// Where a value is 0 and where it is greatest.
ENUM(SlideDirection, (LeftToRight, 0), (RightToLeft, 1), (BottomToTop, 2), (TopToBottom, 3));

// A value that a finger moves between two ends, from the first pixel on. It reports real changes only, also
// those made by code.
class Slider final : public Selectable, public TakesPotentialDrag, public TakesDrag {
  public:
    Event<float> Changed;

    float Value() const { return _value; }
    // Clamped to the range, and whole on request.
    void Set(float value);
    void SetSilently(float value);
    float Min() const { return _min; }
    float Max() const { return _max; }
    void SetRange(float min, float max);
    void SetWholeNumbers(bool whole);

    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnEnabled() override;

    FIELDS_AFTER(Selectable, _min, _max, _wholeNumbers, _value, _direction, _fill, _handle,
                 AS(_calls, "changed"));

  private:
    float Allowed(float value) const;
    void ShowValue();
    void Follow(const PointerEvent& event);
    const Rectangle* Track() const;

    float _min = 0, _max = 1;
    bool _wholeNumbers = false;
    float _value = 0;
    SlideDirection _direction = SlideDirection::LeftToRight;
    // Each is moved inside its parent, the first with one end, the second with both.
    OptionalRef<Rectangle> _fill, _handle;
    std::vector<AuthoredCall> _calls;
    glm::vec2 _grip{};  // from the middle of the handle to the finger
};

// Shows which part of something is in view, and moves it.
class ScrollBar final : public Selectable, public TakesPotentialDrag, public TakesDrag {
  public:
    // When a finger moves it.
    Event<float> Moved;

    // 0 to 1, and how much of the whole is in view.
    float Value() const { return _value; }
    float Part() const { return _part; }
    void Set(float value, float part);
    SlideDirection Direction() const { return _direction; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

    FIELDS_AFTER(Selectable, _direction, _handle);

  private:
    SlideDirection _direction = SlideDirection::BottomToTop;
    Ref<Rectangle> _handle;
    float _value = 0, _part = 1;
    glm::vec2 _grip{};
};

}
