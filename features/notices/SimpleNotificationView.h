#pragma once

#include "platform/motion/Animation.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

struct SimpleNotification {
    int32_t Id = 0;
    std::string Message;
    bool operator==(const SimpleNotification&) const = default;
};

// Shows a short notification: it unfolds, makes room for newer ones, and goes after its time.
class SimpleNotificationView final : public Component {
  public:
    enum class State { Idle, Active, Show, Move, Hide };
    using Callback = Delegate<void(SimpleNotificationView&)>;

    // Called when it has appeared, and when it has gone.
    void Initialize(Callback onShow, Callback onHide);
    void Setup(SimpleNotification notification);

    void Show();
    // The same has been said again: its time begins anew.
    void Nod();
    // Up by one place.
    void Move();
    void Hide(bool pushedOut);

    bool IsShow() const { return _state == State::Show; }
    bool IsHided() const { return _state == State::Idle || _state == State::Hide; }
    bool CanHaveBeenRead() const;
    const SimpleNotification& Notification() const { return _notification; }

    FIELDS(_text, _background, _fadeGroup, _timeout, _slotHeight, _maxWidth, _easeForShow, _easeForMove);

  private:
    Sequence Begin(State state);
    Animation Rise(double seconds);
    Routine<> TimeOut();

    Ref<TextElement> _text;
    Ref<Rectangle> _background;
    Ref<CanvasGroup> _fadeGroup;
    float _timeout = 3;
    float _slotHeight = 50;
    // A longer text has to fit itself in.
    float _maxWidth = 1016;
    Ease _easeForShow = Ease::OutBack, _easeForMove = Ease::OutQuad;

    State _state = State::Idle;
    // How many places it has risen, or is rising.
    int32_t _slot = 0;
    double _shownAt = 0;
    SimpleNotification _notification;
    Callback _onShow, _onHide;
    Sequence _currentSequence;
    RoutineSlot _timeOut;
};

}
