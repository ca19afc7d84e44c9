#pragma once

#include "platform/scene/Component.h"

namespace Platform {

// Where the player hears from. Without one the game is silent.
class SoundListener final : public Component {
  public:
    // The one enabled last, or null.
    static const SoundListener* Heard();

    void OnEnabled() override;
    void OnDisabled() override;
};

}
