/*
 * Turns the place of a finger on a track into a value, and a value into the anchors of a handle or
 * a fill. Both controls take the grip at the press and subtract it in each drag, so a handle that
 * is caught off its middle does not jump. The slider follows at the press already and reports
 * changes made by code too, while the scroll bar reports a finger's changes only, so its owner can
 * set it without an echo.
 */
#include "platform/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/core/VectorRules.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(Slider);
COMPONENT(ScrollBar);

namespace {

// 0 is x and 1 is y, as an index into vectors. This needs the two vertical directions to stay last
// in the enum.
int AxisOf(SlideDirection direction) { return direction >= SlideDirection::BottomToTop; }

bool IsReversed(SlideDirection direction) {
    return direction == SlideDirection::RightToLeft || direction == SlideDirection::TopToBottom;
}

// Fastens the rectangle between two parts of its parent, counted along the direction.
void Stretch(Rectangle& area, SlideDirection direction, float from, float to) {
    // Anchors count from left and bottom, so a reversed span is mirrored and its ends change
    // places: 0 to 0.25 becomes 0.75 to 1.
    if (IsReversed(direction)) std::tie(from, to) = std::pair(1 - to, 1 - from);
    glm::vec2 min = area.AnchorMin(), max = area.AnchorMax();
    min[AxisOf(direction)] = from;
    max[AxisOf(direction)] = to;
    area.SetAnchors(min, max);
}

const Rectangle* ParentOf(const Ref<Rectangle>& area) {
    const SceneObject* const parent = area ? area->Object().Parent() : nullptr;
    return parent ? parent->Get<Rectangle>() : nullptr;
}

std::optional<glm::vec2> PlaceOn(const Rectangle& area, const PointerEvent& event) {
    return ScreenToLocal(area, event.Position, event.PressCamera.Get());
}

// How far the finger is along the track, from 0 to 1, when this much of it is not for moving.
std::optional<float> PartOf(const Rectangle& track, const PointerEvent& event, const glm::vec2& grip,
                            SlideDirection direction, float handle) {
    const auto place = PlaceOn(track, event);
    const int axis = AxisOf(direction);
    const Rect own = track.Own();
    // The middle of a handle that covers 0.2 of the track can move along the other 0.8 only. On a
    // track from 0 to 100 it goes from 10 to 90, and a middle at 30 gives (30 - 10) / 80 = 0.25.
    const float length = own.Size()[axis] * (1 - handle);
    // A handle as long as its track has nowhere to go, and the division below would be by zero.
    if (!place || length <= 0) return std::nullopt;
    const float start = own.Min()[axis] + own.Size()[axis] * handle / 2;
    const float part = std::clamp(((*place)[axis] - grip[axis] - start) / length, 0.0f, 1.0f);
    return IsReversed(direction) ? 1 - part : part;
}

// From the middle of the handle, if the finger is on it.
glm::vec2 GripOf(const Ref<Rectangle>& handle, const PointerEvent& event) {
    const auto place = handle ? PlaceOn(*handle, event) : std::nullopt;
    const Rect own = handle ? handle->Own() : Rect();
    // Zero for a press beside the handle, which brings the middle of a slider's handle to the
    // finger.
    return place && own.Contains(*place) ? *place - own.Center() : glm::vec2(0);
}

}

// Rounds first and clamps then, so an end that is not whole can still be reached: from 0 to 2.5, a
// value of 2.7 becomes 3 and then 2.5. What is not a number becomes the least value.
float Slider::Allowed(float value) const {
    if (_wholeNumbers) value = std::round(value);
    return std::isnan(value) ? _min : Clamp(value, _min, _max);
}

void Slider::SetSilently(float value) {
    _value = Allowed(value);
    ShowValue();
}

void Slider::Set(float value) {
    const float before = _value;
    SetSilently(value);
    // Compared after rounding and clamping, so a finger that moves on beyond an end reports
    // nothing more.
    if (_value == before) return;
    const Ref<Slider> self = this;
    // Copied before the event, whose listeners may change the slider or destroy it.
    const std::vector<AuthoredCall> calls = _calls;
    Changed.RaiseSafely(_value);
    if (self)
        for (const AuthoredCall& call : calls) call.Run();
}

void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    // Puts the present value through the new range, and reports it if that changes it.
    Set(_value);
}

void Slider::SetWholeNumbers(bool whole) {
    _wholeNumbers = whole;
    Set(_value);
}

void Slider::ShowValue() {
    // A range without length shows as 0, without a division by zero.
    const float part = _max > _min ? (_value - _min) / (_max - _min) : 0;
    if (_fill) Stretch(*_fill, _direction, 0, part);
    if (_handle) Stretch(*_handle, _direction, part, part);
}

const Rectangle* Slider::Track() const {
    // The handle is anchored inside its parent, so the finger is measured there too; the fill's
    // parent and the own rectangle only stand in.
    const Rectangle* const track = ParentOf(_handle ? _handle : _fill);
    return track ? track : Object().Get<Rectangle>();
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    _grip = GripOf(_handle, event);
    Follow(event);
}

void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
    const Rectangle* const track = Track();
    if (event.Button != 0 || !IsInteractable() || !track) return;
    // The handle counts as having no length, since ShowValue puts both its anchors at the same
    // part.
    if (const auto part = PartOf(*track, event, _grip, _direction, 0)) Set(_min + *part * (_max - _min));
}

void Slider::OnEnabled() {
    Selectable::OnEnabled();
    // Shows the stored value, brought into its range, without reporting a change.
    SetSilently(_value);
}

void ScrollBar::Set(float value, float part) {
    _value = std::clamp(value, 0.0f, 1.0f);
    _part = std::clamp(part, 0.0f, 1.0f);
    if (!_handle) return;
    // A value of 0.5 with a part of 0.2 spans 0.4 to 0.6, and a value of 1 spans 0.8 to 1, so the
    // handle stays on its track.
    Stretch(*_handle, _direction, _value * (1 - _part), _value * (1 - _part) + _part);
    // Where all is in view, but for what rounding cuts off, there is nothing to tell.
    _handle->Object().SetActive(_part < 0.995f);
}

void ScrollBar::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    _grip = GripOf(_handle, event);
}

void ScrollBar::OnDrag(PointerEvent& event) {
    const Rectangle* const track = ParentOf(_handle);
    if (event.Button != 0 || !IsInteractable() || !track) return;
    const auto value = PartOf(*track, event, _grip, _direction, _part);
    if (!value || *value == _value) return;
    Set(*value, _part);
    Moved.RaiseSafely(*value);
}

}
