#pragma once

#include "data/events/GameEvents.h"
#include "platform/animation/ClipAnimation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"

namespace World {

using namespace Platform;

// A bar that fills while the player's action lasts, wherever it stands. It never moves back within one
// action, and flashes when one is cut short by the next.
class ActionGaugeView final : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

    FIELDS(_gauge, _effectAnimation);

  private:
    bool OnActionStart(Tovanel::Events::ActionGaugeStartEvent& action);

    Ref<Image> _gauge;
    Ref<ClipAnimation> _effectAnimation;
    int64_t _startTime = 0, _endTime = 0;
    float _lastRatio = 0;
};

}
