/*
 * Turns drags, double taps, tab taps and the back key into heights of the information panel. A
 * drag sets the height directly, while the other ways end in ResizeTo, which animates it and picks
 * the height of the next double tap. PutAway and BringBack move the rest height between the least
 * and the original one, and PushBack returns to whichever holds. Most of these complete a running
 * animation first, so that they judge by the height it was heading for.
 */
#include "features/profile/panel/GeneralInformationAdjuster.h"

#include <algorithm>

#include "app/session/LoadingScreenController.h"
#include "app/session/SkitStatus.h"
#include "platform/drawing/Camera.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/BackKey.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"

namespace Tovanel::UI {

COMPONENT(GeneralInformationAdjuster);

namespace {

// On the way to another place the field comes back behind the loading screen.
bool IsScreenCovered() {
    const LoadingScreenController* const loading = LoadingScreenController::Get();
    return (loading && loading->IsShowing()) || !Need(UIManagerUtility::GetFadeView()).IsAlreadyFadeIn();
}

}

bool GeneralInformationAdjuster::IsPageInView() {
    // Exists is asked first, so that this can be called where there is no panel; the answer is
    // then false.
    const GeneralInformationAdjuster* const panel = Exists() ? Get(false) : nullptr;
    if (!panel || panel->_target->Height() < panel->_openHeight) return false;
    const bool isUnfolding = panel->_unfolds && panel->_tweenerOpenClose.IsActive();
    return !isUnfolding && !IsScreenCovered() && Need(UIManager::Get()).IsFieldInView() &&
           !App::SkitStatus::IsPlaying();
}

void GeneralInformationAdjuster::OnCreated() {
    SingletonComponent::OnCreated();
    _originHeight = _restHeight = _target->Height();
    _nextDoubleClickHeight = _minAnchorHeight;
    Foundation::EventBus::Subscribe<BackKeyEvent>(Bind<&GeneralInformationAdjuster::OnBackKey>(this));
}

// The second tap's time is kept too, so taps at 0, 0.2 and 0.4 seconds resize twice.
void GeneralInformationAdjuster::OnPointerDown(PointerEvent&) {
    _drag.reset();
    const double now = Clock::RealTime();
    if (_lastClickTime && now - *_lastClickTime < DoubleClickTime) AutoResize();
    _lastClickTime = now;
}

float GeneralInformationAdjuster::YOf(const PointerEvent& event) const {
    return ScreenToLocal(*_target, event.Position, event.PressCamera.Get()).value_or(glm::vec2(0)).y;
}

void GeneralInformationAdjuster::OnBeginDrag(PointerEvent& event) {
    if (_drag) return;
    // Stopped rather than completed: the drag starts from the height that is seen now, and the
    // animation must not write over it.
    _tweenerOpenClose.Kill();
    _drag = Drag{event.Id, YOf(event), _target->Height()};
}

void GeneralInformationAdjuster::OnDrag(PointerEvent& event) {
    if (!_drag || _drag->PointerId != event.Id) return;
    // With a start at y 0, a pointer at y -50 and a height of 200, down is 50: a panel hung from
    // the top grows to 250, one hung from the bottom shrinks to 150.
    const float down = _drag->BeginY - YOf(event);
    const float height = _drag->OriginRectHeight + (_anchor == Anchor::Top ? down : -down);
    _target->SetHeight(std::clamp(height, _minAnchorHeight, _maxAnchorHeight));
    // One that was pushed all the way in has nothing left to collapse.
    _nextDoubleClickHeight = height > _minAnchorHeight ? _minAnchorHeight : _originHeight;
}

// The last position is applied before the height is judged. With a least height of 100 and an open
// one of 300, a release at 180 falls back to 100, and one at 200 or 220 goes on to 300. From 300
// up it stays where it was let go.
void GeneralInformationAdjuster::OnEndDrag(PointerEvent& event) {
    OnDrag(event);
    const float height = _target->Height();
    if (_drag && height > _drag->OriginRectHeight) Opened.RaiseSafely();
    if (height > _minAnchorHeight && height < _openHeight)
        ResizeTo(height - _minAnchorHeight < _openHeight - height ? _minAnchorHeight : _openHeight);
}

void GeneralInformationAdjuster::AutoResize() {
    _tweenerOpenClose.Complete();
    ResizeTo(_nextDoubleClickHeight);
}

void GeneralInformationAdjuster::OpenForReading() {
    _tweenerOpenClose.Complete();
    if (_target->Height() <= _originHeight) ResizeTo(_readingHeight);
}

void GeneralInformationAdjuster::OpenOrPushBack() {
    // The second tap of two in a row means the same as the first.
    if (!_tweenerOpenClose.IsActive() && !PushBack()) OpenForReading();
}

void GeneralInformationAdjuster::PutAway() {
    _tweenerOpenClose.Complete();
    // The height is noted on the first call alone. A second PutAway finds the rest height already
    // at its least and so can't replace a former 400 with the collapsed height.
    if (std::exchange(_restHeight, _minAnchorHeight) != _minAnchorHeight) _formerHeight = _target->Height();
    if (_target->Height() > _minAnchorHeight) ResizeTo(_minAnchorHeight);
}

void GeneralInformationAdjuster::BringBack() {
    _tweenerOpenClose.Complete();
    const bool wasPutAway = std::exchange(_restHeight, _originHeight) != _originHeight;
    // If the player has drawn it out in the meantime, the height is left and just the rest height
    // returns to the original.
    if (wasPutAway && _target->Height() <= _minAnchorHeight) ResizeTo(_formerHeight);
}

bool GeneralInformationAdjuster::OnBackKey(BackKeyEvent& key) {
    if (!key.IsTaken && Object().IsActiveInHierarchy()) key.IsTaken = PushBack();
    return true;
}

bool GeneralInformationAdjuster::PushBack() {
    _tweenerOpenClose.Complete();
    if (!IsDrawnOut()) return false;
    ResizeTo(_restHeight);
    return true;
}

void GeneralInformationAdjuster::StartCollapsed() {
    PutAway();
    // PutAway has started an animation; completing it lands the panel on the least height at once.
    _tweenerOpenClose.Complete();
}

void GeneralInformationAdjuster::ResizeTo(float height) {
    if (height > _target->Height()) Opened.RaiseSafely();
    // Taken before the height starts to change, since IsPageInView needs to know where the
    // movement began.
    _unfolds = _target->Height() < _openHeight;
    const bool collapses = height == _minAnchorHeight;
    // A collapse remembers what to return to: with an original height of 240, one from 400 leads
    // back to 400 and one from 180 to 240. After other resizes the next double tap collapses.
    _nextDoubleClickHeight = collapses ? std::max(_target->Height(), _originHeight) : _minAnchorHeight;
    _tweenerOpenClose = Animate([this] { return _target->Height(); },
                                [this](float value) { _target->SetHeight(value); }, height, ResizeSeconds)
                            .Target(this)
                            .Ease(_easeType);
}

}
