#pragma once

#include "platform/core/Routine.h"
#include "platform/scene/Component.h"
#include "platform/ui/CanvasGroup.h"

namespace App {

// The invitation to tap. It breathes while it is shown.
class TouchToStart final : public Platform::Component {
  public:
    void SetAlpha(float alpha);
    Platform::Routine<> FadeIn() { return FadeTo(1); }
    Platform::Routine<> FadeOut() { return FadeTo(0); }

    void OnUpdate() override { SetAlpha(_alpha); }

  private:
    Platform::Routine<> FadeTo(float alpha);

    float _alpha = 0;
};

}
