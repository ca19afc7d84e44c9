#pragma once

#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Tovanel::UI {

using namespace Platform;

// Tells which way a finger has flicked across its object.
class UIFlickOperation final : public Component, public TakesPointerDown, public TakesPointerUp {
  public:
    ENUM(FlickType, (Horizontal, 0), (Vertical, 1));
    enum class Direction { None, Left, Right, Up, Down };

    FlickType flickType = FlickType::Horizontal;
    float receptionDistance = 1;  // at least, in centimetres
    float receptionTime = 0.3f;   // at most, in seconds
    FIELDS(flickType, receptionDistance, receptionTime);

    // For every finger that was quick enough; with None where it did not come far enough.
    Event<Direction> NotifyFlickOperation;

    static float CentimeterToPixel(float centimetres);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

  private:
    Direction DirectionOf(const glm::vec2& travel) const;

    int64_t _touchId = 0;
    double _pressedTime = 0;
};

}
