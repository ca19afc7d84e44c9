/*
 * Lets fingers move, zoom and tap the quest map. Startup ties the gestures to a
 * QuestMapMotionMaster; drags and flicks leave a velocity there that is applied once a frame,
 * while pinches and taps act at once. LookAtPosition is where it all meets: movement, the glide of
 * Reveal and the limits of the map write to it, and the content is then placed by it. Without
 * Startup, or after Shutdown, OnLateUpdate does nothing.
 */
#include "features/quest/map/QuestMapCamera.h"

#include <ranges>

#include "features/quest/map/QuestMapNodeView.h"
#include "features/quest/map/QuestMapScenery.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/Canvas.h"

namespace Tovanel::UI {

COMPONENT(QuestMapCamera);

// A taller or wider screen shows more of the map, not a larger one.
constexpr glm::vec2 UsualScreen(1080, 1920);
constexpr double GlideSeconds = 0.25;
// A finger that is on its way can't stop.
constexpr double ReactionSeconds = 0.2;

void QuestMapMotionMaster::OnPointerDown() {
    // A new touch halts a running flick and ends the Flicked state, in which OnDrag would ignore
    // the finger.
    _velocity = {};
    _currentState = State::None;
}

void QuestMapMotionMaster::OnDrag(glm::vec2 delta) {
    // Drag steps that still arrive after a flick are ignored, or they would overwrite its
    // velocity.
    if (_performanceSection->IsPlaying() || _currentState == State::Flicked) return;
    _currentState = State::Dragging;
    _velocity = delta * _camera.DragSensitive();
}

void QuestMapMotionMaster::OnFlick(glm::vec2 flick) {
    if (_performanceSection->IsPlaying()) return;
    _currentState = State::Flicked;
    _velocity = flick * _camera.FlickSensitive();
}

void QuestMapMotionMaster::OnPinch(float scale) {
    if (!_performanceSection->IsPlaying()) _camera.AdjustZoom(scale);
}

void QuestMapMotionMaster::OnSingleTap(glm::vec2 position) {
    // A position that isn't a number is dropped before it can reach the hit test.
    if (_performanceSection->IsPlaying() || std::isnan(position.x) || std::isnan(position.y)) return;
    _currentState = State::None;
    _camera.Tap(position);
}

void QuestMapMotionMaster::OnLateUpdate(float deltaTime) {
    if (_currentState == State::Dragging) {
        // A drag step is used up in one frame, so a finger that rests doesn't keep the map moving.
        _camera.UpdateLookAtPosition(_velocity);
        _currentState = State::None;
    } else if (_currentState == State::Flicked && deltaTime > 0) {
        // During a flick _velocity is what is left of it, and each step is taken off. When no more
        // than BrakingDistance remains the flick ends, and the step of that last frame isn't
        // applied.
        const glm::vec2 step = _velocity * Brake(deltaTime);
        _velocity -= step;
        if (glm::length(_velocity) > BrakingDistance) return _camera.UpdateLookAtPosition(step);
        _currentState = State::None;
    }
}

// One step of a critically damped spring from 0 to the flick's length, whose time is the frame's.
float QuestMapMotionMaster::Brake(float deltaTime) {
    // The spring's time is the frame's, so omega * deltaTime is 2 at any frame rate and the decay
    // is a constant: 1 / (1 + 2 + 1.92 + 1.88) = 1 / 6.8, about 0.147.
    constexpr float Decay = 1 / (1 + 2 + 0.48f * 4 + 0.235f * 8);
    const float length = glm::length(_velocity), omega = 2 / deltaTime;
    // Caps the distance by speed: at a MaxFlickSpeed of 5 and a frame of 0.02 seconds, reach is at
    // most 0.1.
    const float reach = std::min(length, _camera.MaxFlickSpeed() * deltaTime);
    // With _flickVelocity at 0, swing is -2 * reach, and the part below becomes reach - 3 * reach
    // / 6.8, about 0.56 * reach. The speed kept in _flickVelocity makes the part of the next frame
    // larger.
    const float swing = (_flickVelocity - omega * reach) * deltaTime;
    _flickVelocity = (_flickVelocity - omega * swing) * Decay;
    const float part = reach + (swing - reach) * Decay;
    if (part <= length) return part;
    // The spring has gone past its end: its speed is dropped and exactly the length is returned.
    _flickVelocity = 0;
    return length;
}

void QuestMapCamera::Startup(QuestMapPerformanceSectionPtr performanceSection) {
    // Without this, a second Startup would leave the old handlers bound to a motion master that
    // emplace destroys.
    Shutdown();
    QuestMapMotionMaster& motion = _motionMaster.emplace(*this, std::move(performanceSection));
    _gestures.push_back(_singleTapGesture->Possible.Add([this, &motion] {
        // Judged when the finger lands, not when the tap ends. If the view changed within the last
        // 0.2 seconds, objects that need aim ignore the tap, since the finger may have been meant
        // for what stood there before.
        _isAimed = Clock::RealTime() > _movedAt + ReactionSeconds;
        motion.OnPointerDown();
    }));
    _gestures.push_back(
        _singleTapGesture->Ended.Add([this, &motion] { motion.OnSingleTap(_singleTapGesture->Position()); }));
    _gestures.push_back(_dragGesture->Stepped.Add([&motion](const glm::vec2& way) { motion.OnDrag(way); }));
    _gestures.push_back(_dragGesture->Ended.Add([&motion] { motion.OnEndDrag(); }));
    _gestures.push_back(_flickGesture->Flicked.Add([&motion](const glm::vec2& way) { motion.OnFlick(way); }));
    _gestures.push_back(_pinchGesture->Scaled.Add([&motion](float scale) { motion.OnPinch(scale); }));
}

void QuestMapCamera::Shutdown() {
    _glide.Kill();
    // The handlers hold a reference to the motion master, so they have to go before it does.
    _gestures.clear();
    _motionMaster.reset();
}

glm::vec2 QuestMapCamera::VisibleSize() const {
    // Only the window's size counts, not its shape: at Zoom 12, a height of 1920 shows 12 units of
    // the map and a height of 2400 shows 15.
    return Need(Object().Get<Rectangle>()).Size() * Zoom / UsualScreen.y;
}

float QuestMapCamera::DragSensitive() const { return VisibleSize().x / float(Device::ScreenWidth()); }

void QuestMapCamera::AdjustZoom(float scale) {
    // Spreading the fingers lowers Zoom, as fewer units then fill the screen: a scale of 1.1 at a
    // sensitivity of 10 takes 15 down to 14.
    Zoom = std::clamp(Zoom + (1 - scale) * _zoomSensitive, _zoomRange.x, _zoomRange.y);
}

void QuestMapCamera::UpdateLookAtPosition(glm::vec2 velocity) {
    // A glide that went on would pull the view back to its own goal.
    _glide.Kill();
    LookAtPosition -= velocity;
}

void QuestMapCamera::Reveal(glm::vec2 place) {
    // Half the view less the node's own reach is how far the centre may be from the place. For a
    // place at x = 10 and a room of 3, a view at 5 glides to 7, and one at 12 stays. Up and down,
    // the covered strips narrow this further.
    const glm::vec2 room = VisibleSize() / 2.0f - _nodeReach;
    const float unit = UsualScreen.y / Zoom;
    const glm::vec2 lowest = place - room + glm::vec2(0, _coveredAbove / unit);
    const glm::vec2 highest = place + room - glm::vec2(0, _coveredBelow / unit);
    const glm::vec2 goal = glm::min(glm::max(LookAtPosition, lowest), highest);
    _glide.Kill();
    if (goal == LookAtPosition) return;
    _glide = Animate([this] { return LookAtPosition; }, [this](const glm::vec2& at) { LookAtPosition = at; },
                     goal, GlideSeconds)
                 .Target(this);
}

void QuestMapCamera::Tap(glm::vec2 screenPosition) {
    const Camera* const camera = Need(Object().GetAbove<Canvas>()).TouchCamera();
    const std::vector<QuestMapTapObjectBase*> objects = _root2d->GetAllBelow<QuestMapTapObjectBase>();
    // Tries the objects with the area that areaOf picks, and stops at the first hit. An object
    // without such an area is passed over. Labels get their turn only when no object's own
    // rectangle was hit.
    const auto tap = [&](auto areaOf) {
        // What is drawn last lies on top.
        for (QuestMapTapObjectBase* object : objects | std::views::reverse) {
            const bool isMeant = object->CanTap() && (_isAimed || !object->NeedsAim());
            const Rectangle* const area = isMeant ? areaOf(*object) : nullptr;
            if (area && Contains(*area, screenPosition, camera)) {
                object->OnSingleTap();
                return true;
            }
        }
        return false;
    };
    // A name may reach over a neighbour.
    if (!tap([](const QuestMapTapObjectBase& it) { return it.Object().Get<Rectangle>(); }))
        tap([](const QuestMapTapObjectBase& it) { return it.Label(); });
}

void QuestMapCamera::OnLateUpdate() {
    if (!_motionMaster) return;
    // Movement comes before UpdateCameraPosition, so that a step beyond the edge is taken back in
    // the same frame and never drawn.
    _motionMaster->OnLateUpdate(float(Clock::GameDelta()));
    UpdateCameraPosition();
    const glm::vec3 view(LookAtPosition, Zoom);
    // Compared after the limits have been applied, so pushing against the edge of the map doesn't
    // count as movement, while a change of zoom does.
    if (std::exchange(_view, view) != view) _movedAt = Clock::RealTime();
    _backgroundController->Scroll(LookAtPosition);
}

void QuestMapCamera::UpdateCameraPosition() {
    const float unit = UsualScreen.y / Zoom;
    // What a wide window shows beside the map would push that to its right edge.
    glm::vec2 half = VisibleSize() / 2.0f;
    half.x = std::min(half.x, UsualScreen.x / unit / 2);
    // For a limit from 0 to 20, a half view of 3.375 and margins of 3, the centre may run from
    // 0.375 to 19.625.
    const glm::vec2 lowest = LookAtLimitRect.Min() + half - glm::vec2(_leftMargin, _bottomMargin);
    const glm::vec2 highest = LookAtLimitRect.Max() - half + glm::vec2(_rightMargin, _topMargin);
    // Where the map is smaller than the view, its right and its upper edge decide.
    const glm::vec2 allowed = glm::min(glm::max(LookAtPosition, lowest), highest);
    // Only the axis that met the edge loses its velocity, so a slanting flick slides on along the
    // edge.
    if (allowed.x != LookAtPosition.x) _motionMaster->OnReachMapWidthLimt();
    if (allowed.y != LookAtPosition.y) _motionMaster->OnReachMapHeightLimt();
    LookAtPosition = allowed;

    const glm::vec3 scale(unit / QuestMapUtility::ResizeSymbol);
    if (_content->Object().LocalScale() != scale) _content->Object().SetLocalScale(scale);
    // The content moves against the view: looking 2 units to the right at 160 pixels a unit shifts
    // it by 320 to the left.
    _content->SetAnchoredPosition(-LookAtPosition * unit);
}

}
