#pragma once

#include <optional>

#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/EventTrigger.h"

namespace Tovanel::UI {

using namespace Platform;

// Lets a handle drag a panel higher or lower, whose other edge stays where it is. Nothing uses it yet.
class VerticalRectAdjuster final : public Component {
  public:
    ENUM(Anchor, (Top, 0), (Bottom, 1));

    Anchor anchor = Anchor::Top;
    Ref<EventTrigger> eventReceiver;
    Ref<Rectangle> target;
    glm::vec2 minmaxHeight{0, 1920};
    FIELDS(anchor, eventReceiver, target, minmaxHeight);

    void OnCreated() override;

  private:
    struct Drag {
        int64_t Finger;
        float BeginY, OriginRectHeight;
    };

    void OnBeginDrag(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnEndDrag(PointerEvent& event);
    float HeightOf(const PointerEvent& event) const;

    std::optional<Drag> _drag;
};

}
