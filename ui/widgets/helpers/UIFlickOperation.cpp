/*
 * Measures a finger's travel from press to release and raises its direction if the release came
 * soon enough. Only the finger that came down last is followed.
 */
#include "ui/widgets/helpers/UIFlickOperation.h"

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"

namespace Tovanel::UI {

COMPONENT(UIFlickOperation);

float UIFlickOperation::CentimeterToPixel(float centimetres) {
    return centimetres / 2.54f * Device::DotsPerInch();
}

void UIFlickOperation::OnPointerDown(PointerEvent& event) {
    _touchId = event.Id;
    _pressedTime = Clock::GameTime();
}

void UIFlickOperation::OnPointerUp(PointerEvent& event) {
    // A second finger replaces the stored id, so the release of the first is then ignored.
    if (event.Id != _touchId || float(Clock::GameTime() - _pressedTime) > receptionTime) return;
    NotifyFlickOperation.Raise(DirectionOf(event.Position - event.PressPosition));
}

auto UIFlickOperation::DirectionOf(const glm::vec2& travel) const -> Direction {
    using enum Direction;
    // The distance is physical: 1 centimetre at 254 dots per inch is 100 pixels. Travel along the
    // other axis plays no part.
    const float enough = CentimeterToPixel(receptionDistance);
    if (flickType == FlickType::Horizontal)
        return travel.x >= enough ? Right : travel.x <= -enough ? Left : None;
    if (flickType == FlickType::Vertical) return travel.y >= enough ? Up : travel.y <= -enough ? Down : None;
    Log::Error("Logic Error. Unknown FlickType.");
    return None;
}

}
