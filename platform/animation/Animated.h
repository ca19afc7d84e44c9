#pragma once

#include "platform/scene/Component.h"

namespace Platform {

// What moves by itself: once a frame, so that late updates see the result.
class Animated : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;

    // For the frame: game time has gone on by this.
    virtual void Advance(double seconds) = 0;
    static void AdvanceAll();

  private:
    int32_t _slot = -1;
};

}
