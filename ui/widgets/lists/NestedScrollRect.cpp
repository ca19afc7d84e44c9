/*
 * Decides once, as a drag begins, whether this view or what surrounds it scrolls, and sends the
 * rest of that drag the same way. A potential drag comes before the direction is known, so it goes
 * to both.
 */
#include "ui/widgets/lists/NestedScrollRect.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/controls/Slider.h"

namespace Tovanel::UI {

COMPONENT(NestedScrollRect);

template <class Taker>
void NestedScrollRect::PassUp(void (Taker::*hook)(PointerEvent&), PointerEvent& event) {
    FindInterface::DoParentEventSystemHandler<Taker>(Object(), [&](Taker& taker) { (taker.*hook)(event); });
}

void NestedScrollRect::OnPotentialDrag(PointerEvent& event) {
    PassUp(&TakesPotentialDrag::OnPotentialDrag, event);
    ScrollView::OnPotentialDrag(event);
}

void NestedScrollRect::OnBeginDrag(PointerEvent& event) {
    const float across = std::abs(event.Delta.x), along = std::abs(event.Delta.y);
    // In a view that scrolls only vertically, a delta of (8, 3) goes up; (5, 5) stays here, as the
    // comparisons are strict.
    _routeToParent = (!horizontal && across > along) || (!vertical && across < along);
    if (_routeToParent) {
        PassUp(&TakesBeginDrag::OnBeginDrag, event);
    } else {
        ScrollView::OnBeginDrag(event);
    }
}

void NestedScrollRect::OnDrag(PointerEvent& event) {
    if (_routeToParent) {
        PassUp(&TakesDrag::OnDrag, event);
    } else {
        ScrollView::OnDrag(event);
    }
}

void NestedScrollRect::OnEndDrag(PointerEvent& event) {
    // Reads and clears the route, so it does not outlast the drag.
    if (std::exchange(_routeToParent, false)) {
        PassUp(&TakesEndDrag::OnEndDrag, event);
    } else {
        ScrollView::OnEndDrag(event);
    }
}

}
