/*
 * Turns the start and end time of an action into a fill measured against server time; while none
 * runs, both times are 0 and the bar stands full.
 */
#include "world/hud/panel/ActionGaugeView.h"

#include "foundation/EventBus.h"
#include "world/hud/panel/RecastOverlay.h"

namespace World {

COMPONENT(ActionGaugeView);

namespace {

// Up to here a new action goes on from what is shown.
constexpr float RestartRatio = 0.1618f;

}

void ActionGaugeView::OnEnabled() {
    _gauge->SetFill(1);
    Foundation::EventBus::Subscribe<Tovanel::Events::ActionGaugeStartEvent>(
        Bind<&ActionGaugeView::OnActionStart>(this));
}

void ActionGaugeView::OnDisabled() {
    if (_gauge) _gauge->SetFill(1);
    Foundation::EventBus::Unsubscribe<Tovanel::Events::ActionGaugeStartEvent>(
        Bind<&ActionGaugeView::OnActionStart>(this));
}

bool ActionGaugeView::OnActionStart(Tovanel::Events::ActionGaugeStartEvent& action) {
    if (action.EndTime <= _endTime) return true;
    _startTime = action.StartTime;
    _endTime = action.EndTime;
    // Cut at 0.5, the bar starts again from 0 and flashes; cut at 0.1, it holds there until the
    // new action passes 0.1. A finished action left 1 or more, so that resets without a flash.
    if (_lastRatio > RestartRatio && std::exchange(_lastRatio, 0) < 1) _effectAnimation->Play();
    return true;
}

void ActionGaugeView::OnUpdate() {
    if (_endTime <= _startTime) return _gauge->SetFill(1);
    const float ratio = float(ServerTime() - _startTime) / float(_endTime - _startTime);
    if (ratio > _lastRatio) _gauge->SetFill(std::min(_lastRatio = ratio, 1.0f));
    if (ratio >= 1) _startTime = _endTime = 0;
}

}
