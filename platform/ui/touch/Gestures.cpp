/*
 * Recognizes taps, drags, pinches and flicks from fingers that are reported from outside. PutDown
 * and Lift tell the gestures at once, while Move only gathers the way; EndFrame, called after the
 * moves of a frame, hands that on and clears it. The gestures share one list of fingers, and each
 * sees only those it listens to. A finger is in the list from before its Down until after its Up,
 * so the counts in both include it.
 */
#include "platform/ui/touch/Gestures.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <memory>

#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/controls/Pressable.h"
#include "platform/ui/touch/Pointers.h"

namespace Platform {

COMPONENT(TapGesture);
COMPONENT(DragGesture);
COMPONENT(PinchGesture);
COMPONENT(FlickGesture);

namespace {

constexpr double FlickSeconds = 0.1;
constexpr float FlickCentimetres = 1;

// Held by pointer, so that a finger stays where it is when a handler puts down another during
// Tell.
std::vector<std::unique_ptr<GestureFinger>> s_fingers;
std::vector<Gesture*> s_gestures;  // by rank

GestureFinger* FindFinger(int64_t id) {
    auto* const found = FirstWith(s_fingers, [](const auto& finger) { return finger->Id; }, id);
    return found ? found->get() : nullptr;
}

std::vector<Ref<SceneObject>> Above(SceneObject* object) {
    std::vector<Ref<SceneObject>> all;
    for (; object; object = object->Parent()) all.emplace_back(object);
    return all;
}

}

void Gesture::OnEnabled() {
    // Lower ranks are told first, and equal ones in the order they were enabled.
    const auto place =
        std::ranges::upper_bound(s_gestures, _rank, {}, [](const Gesture* g) { return g->_rank; });
    s_gestures.insert(place, this);
}

void Gesture::OnDisabled() {
    std::erase(s_gestures, this);
    Forget();
}

// A gesture without an element takes only the fingers that pressed nothing.
bool Gesture::ListensTo(const std::vector<Ref<SceneObject>>& pressed) const {
    if (!element.Id()) return pressed.empty();
    return std::find(pressed.begin(), pressed.end(), element) != pressed.end();
}

Gesture::Fingers Gesture::OwnFingers() const {
    Fingers fingers;
    for (const auto& finger : s_fingers)
        if (ListensTo(finger->Pressed)) fingers.push_back(finger.get());
    return fingers;
}

// A handler may switch gestures on and off.
template <class Call>
void Gesture::Tell(const Call& call) {
    // Goes through a copy and looks each one up again before the call, as an earlier handler may
    // have removed it.
    for (Gesture* gesture : std::vector(s_gestures))
        if (std::ranges::find(s_gestures, gesture) != s_gestures.end()) call(*gesture, gesture->OwnFingers());
}

void Gesture::PutDown(int64_t id, const glm::vec2& place, std::vector<Ref<SceneObject>> pressed) {
    s_fingers.push_back(std::make_unique<GestureFinger>(
        GestureFinger{.Id = id, .Start = place, .Position = place, .Pressed = std::move(pressed)}));
    GestureFinger& finger = *s_fingers.back();
    // The trail is never empty from here on, which FlickGesture::Up needs for its front.
    finger.Trail.emplace_back(Clock::UnscaledTime(), place);
    Tell([&](Gesture& gesture, const Fingers& fingers) {
        if (gesture.ListensTo(finger.Pressed)) gesture.Down(fingers, finger);
    });
}

void Gesture::Move(int64_t id, const glm::vec2& place) {
    GestureFinger* const finger = FindFinger(id);
    if (!finger) return;
    finger->Step += place - finger->Position;
    finger->Position = place;
    finger->HasDragged |= glm::distance(place, finger->Start) >= Pointers::DragThreshold();
}

void Gesture::Lift(int64_t id, bool cancelled) {
    GestureFinger* const finger = FindFinger(id);
    if (!finger) return;
    Tell([&](Gesture& gesture, const Fingers& fingers) {
        if (gesture.ListensTo(finger->Pressed)) gesture.Up(fingers, *finger, cancelled);
    });
    std::erase_if(s_fingers, [&](const auto& one) { return one.get() == finger; });
}

void Gesture::EndFrame() {
    Tell([](Gesture& gesture, const Fingers& fingers) { gesture.Moved(fingers); });
    const double now = Clock::UnscaledTime();
    for (const auto& finger : s_fingers) {
        finger->Step = {};
        finger->Trail.emplace_back(now, finger->Position);
        // Keeps one entry that is old enough and all after it. At 1.00, with entries at 0.85, 0.89
        // and 0.95, the limit is 0.90: 0.85 goes and 0.89 stays.
        while (finger->Trail.size() > 1 && finger->Trail[1].first <= now - FlickSeconds)
            finger->Trail.pop_front();
    }
}

void Gesture::ResetForTests() { s_fingers.clear(); }

// A second finger ends the chance until one goes down alone again, so Possible isn't always
// followed by Ended.
void TapGesture::Down(const Fingers& fingers, GestureFinger& finger) {
    _possible = fingers.size() == 1;
    if (!_possible) return;
    _position = finger.Position;
    Possible.RaiseSafely();
}

void TapGesture::Up(const Fingers&, GestureFinger& finger, bool cancelled) {
    if (!std::exchange(_possible, false) || cancelled || finger.HasDragged) return;
    _position = finger.Position;
    Ended.RaiseSafely();
}

void DragGesture::Down(const Fingers& fingers, GestureFinger&) {
    _spoiled = fingers.size() > 1;
    if (!_spoiled) return;
    // Steps since the last EndFrame would be lost otherwise. With _spoiled set, no new drag can
    // begin here.
    for (GestureFinger* finger : fingers) Follow(*finger);
    End();
}

// The way before the start isn't reported: with a threshold of 10 and steps of 4, the drag begins
// at 12 and hands on only the last 4.
void DragGesture::Follow(GestureFinger& finger) {
    if (!_dragging && !_spoiled && finger.HasDragged) {
        _dragging = true;
        Began.RaiseSafely();
    }
    const glm::vec2 step = finger.Step;
    if (_dragging && step != glm::vec2(0)) Stepped.RaiseSafely(step);
}

void DragGesture::Moved(const Fingers& fingers) {
    if (fingers.size() == 1 && !_spoiled) Follow(*fingers.front());
}

void DragGesture::Up(const Fingers& fingers, GestureFinger& finger, bool) {
    // The finger is gone by the next EndFrame, so its last step is told now.
    if (fingers.size() == 1 && !_spoiled) Follow(finger);
    End();
}

void DragGesture::End() {
    if (std::exchange(_dragging, false)) Ended.RaiseSafely();
}

void PinchGesture::Down(const Fingers& fingers, GestureFinger&) {
    if (fingers.size() == 2) _distance = glm::distance(fingers[0]->Position, fingers[1]->Position);
}

void PinchGesture::Moved(const Fingers& fingers) {
    TakeWheel();
    if (fingers.size() != 2) return;
    const float now = glm::distance(fingers[0]->Position, fingers[1]->Position);
    const float before = std::exchange(_distance, now);
    // A distance of 0 means that none is known, as after Up, and then this call only measures.
    // From 200 to 250 gives 1.25.
    if (now != before && now > 0 && before > 0) Scaled.RaiseSafely(now / before);
}

void PinchGesture::TakeWheel() {
    const float notches = Input::WheelNotches();
    if (notches == 0) return;
    // A button hides nothing from it.
    const std::vector<Graphic*> hits = Hits(Input::WheelPosition());
    const auto hit = std::ranges::find_if_not(
        hits, [](const Graphic* graphic) { return graphic->Object().GetAbove<Pressable>() != nullptr; });
    // Nothing hit gives an empty list, which suits gestures without an element. Two notches scale
    // by 1.21, minus one by about 0.91.
    if (ListensTo(Above(hit == hits.end() ? nullptr : &(*hit)->Object())))
        Scaled.RaiseSafely(std::pow(1.1f, notches));
}

void PinchGesture::Up(const Fingers&, GestureFinger&, bool) { _distance = 0; }

void FlickGesture::Down(const Fingers& fingers, GestureFinger&) { _spoiled = fingers.size() > 1; }

void FlickGesture::Up(const Fingers&, GestureFinger& finger, bool cancelled) {
    if (_spoiled || cancelled) return;
    // Where it was a tenth of a second ago, or when it went down.
    const double then = Clock::UnscaledTime() - FlickSeconds;
    glm::vec2 from = finger.Trail.front().second;
    // The last place at least 0.1 seconds old wins; after a touch of 0.05 seconds it remains the
    // first. The small addition absorbs rounding.
    for (const auto& [time, place] : finger.Trail)
        if (time <= then + 1e-6) from = place;
    const glm::vec2 way = finger.Position - from;
    // At 254 dots per inch this takes 100 dots.
    if (glm::length(way) >= Device::DotsPerInch() / 2.54f * FlickCentimetres) Flicked.RaiseSafely(way);
}

}
