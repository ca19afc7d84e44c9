#pragma once

#include "platform/scene/Component.h"

namespace Tovanel::UI {

using namespace Platform;

// Beside what hangs from the top over the field, such as a quest's goals. Names over the units' heads keep
// below it.
class Ceiling final : public Component {
  public:
    // How high it is above this part of the screen. The screen is 1 wide and 1 high, from the lower left.
    static float HeightOver(float left, float right);

    void OnEnabled() override;
    void OnDisabled() override;
};

}
