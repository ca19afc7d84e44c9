/*
 * Turns the drag of a handle into a new height for the target. The start of a drag records the
 * finger, its local y and the height at that time; later events are measured against this record
 * and not against the previous event, so clamping adds up no error.
 */
#include "ui/widgets/helpers/VerticalRectAdjuster.h"

#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(VerticalRectAdjuster);

void VerticalRectAdjuster::OnCreated() {
    eventReceiver->On(PointerEventKind::BeginDrag) += Bind<&VerticalRectAdjuster::OnBeginDrag>(this);
    eventReceiver->On(PointerEventKind::Drag) += Bind<&VerticalRectAdjuster::OnDrag>(this);
    eventReceiver->On(PointerEventKind::EndDrag) += Bind<&VerticalRectAdjuster::OnEndDrag>(this);
}

// Seen from the target's pivot, which lies on the edge that stays.
float VerticalRectAdjuster::HeightOf(const PointerEvent& event) const {
    return ScreenToLocal(*target, event.Position, event.PressCamera.Get()).value_or(glm::vec2(0)).y;
}

void VerticalRectAdjuster::OnBeginDrag(PointerEvent& event) {
    if (!_drag) _drag = Drag{event.Id, HeightOf(event), target->Height()};
}

void VerticalRectAdjuster::OnDrag(PointerEvent& event) {
    if (!_drag || _drag->Finger != event.Id) return;
    const bool hangs = anchor == Anchor::Top;
    const float down = _drag->BeginY - HeightOf(event);
    // With Top, a start at -300, a finger now at -350 and a height of 400 give 400 + 50 = 450.
    const float height = _drag->OriginRectHeight + (hangs ? down : -down);
    const Rect own = target->Own();
    target->SetInset(hangs ? Edge::Top : Edge::Bottom, hangs ? own.Y + own.Height : own.Y,
                     std::max(minmaxHeight.x, std::min(height, minmaxHeight.y)));
}

void VerticalRectAdjuster::OnEndDrag(PointerEvent& event) {
    // The last position is applied before the record goes, since OnDrag does nothing without it.
    OnDrag(event);
    if (_drag && _drag->Finger == event.Id) _drag.reset();
}

}
