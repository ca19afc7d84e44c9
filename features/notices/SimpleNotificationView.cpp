/*
 * Plays one notification from its unfolding to its shrinking away. Initialize comes first, then
 * Setup and Show for each message. Each sequence starts through Begin, which kills the one before,
 * so that one state and one sequence hold at a time. Hide ends by handing the view back to its
 * owner, for another message.
 */
#include "features/notices/SimpleNotificationView.h"

#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"

namespace Tovanel::UI {

COMPONENT(SimpleNotificationView);

namespace {

constexpr double MaxAnimationDuration = 0.3, MaxAnimationDurationForMove = MaxAnimationDuration / 2;
constexpr double ReadingTime = 1;
constexpr float Margins = 100;

}

void SimpleNotificationView::Initialize(Callback onShow, Callback onHide) {
    _onShow = std::move(onShow);
    _onHide = std::move(onHide);
    Object().SetActive(false);
}

void SimpleNotificationView::Setup(SimpleNotification notification) {
    _notification = std::move(notification);
    _text->SetText(_notification.Message);
    _background->SetWidth(std::min(_text->PreferredWidth() + Margins, _maxWidth));
}

Sequence SimpleNotificationView::Begin(State state) {
    _currentSequence.Kill();
    _state = state;
    return _currentSequence = MakeSequence().Target(this);
}

// The goal comes from the count of places, not from where the view is now. With a slot height of
// 50, a second rise goes to 100 even if the first was cut short at 30.
Animation SimpleNotificationView::Rise(double seconds) {
    return AnimateAnchoredPosition(*_background, {0, float(++_slot) * _slotHeight}, seconds)
        .Ease(_easeForMove);
}

void SimpleNotificationView::Show() {
    _slot = 0;
    _background->SetAnchoredPosition({0, 0});
    _fadeGroup->SetAlpha(0);
    Object().SetLocalScale({1, 0, 1});
    Object().SetActive(true);
    Begin(State::Show)
        .Append(AnimateScale(Object(), glm::vec3(1), MaxAnimationDuration).Ease(_easeForShow))
        .Join(AnimateAlpha(*_fadeGroup, 1, MaxAnimationDuration))
        .OnComplete([this] {
            // The state changes before the call, since the controller shows the next message from
            // there and refuses while any view is still in Show.
            _state = State::Active;
            _onShow(*this);
        });
    _shownAt = Clock::GameTime();
    _timeOut.Start(*this, TimeOut());
}

void SimpleNotificationView::Nod() {
    _timeOut.Start(*this, TimeOut());
    // While it unfolds or rises, only its time begins anew: a nod would kill the sequence under
    // way.
    if (_state != State::Active) return;
    Begin(State::Move)
        .Append(AnimateScale(Object(), glm::vec3(1.06f), 0.05).Ease(Ease::InOutQuad))
        .Append(AnimateScale(Object(), glm::vec3(1), 0.1).Ease(Ease::InOutQuad))
        .OnComplete([this] { _state = State::Active; });
}

bool SimpleNotificationView::CanHaveBeenRead() const { return Clock::GameTime() - _shownAt >= ReadingTime; }

Routine<> SimpleNotificationView::TimeOut() {
    co_await Seconds(_timeout);
    Hide(false);
}

void SimpleNotificationView::Move() {
    // A rise would kill the very sequence that is to hand the view back when it has gone.
    if (IsHided()) return;
    Begin(State::Move)
        .Append(Rise(MaxAnimationDurationForMove))
        .Join(AnimateScale(Object(), glm::vec3(0.95f), 0.05).Ease(Ease::InOutQuad))
        .Append(AnimateScale(Object(), glm::vec3(1), 0.05).Ease(Ease::InOutQuad))
        .OnComplete([this] { _state = State::Active; });
}

void SimpleNotificationView::Hide(bool pushedOut) {
    if (IsHided()) return;
    Sequence sequence = Begin(State::Hide);
    sequence.Append(AnimateScale(Object(), glm::vec3(0.5f), MaxAnimationDuration))
        .Join(AnimateAlpha(*_fadeGroup, 0, MaxAnimationDuration));
    if (pushedOut) sequence.Join(Rise(0.1));
    sequence.OnComplete([this] {
        // Idle and inactive before the call: the controller may set up and show this same view
        // again within it, and whatever followed would undo that.
        _state = State::Idle;
        Object().SetActive(false);
        _onHide(*this);
    });
}

}
