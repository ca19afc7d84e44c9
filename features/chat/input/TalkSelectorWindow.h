#pragma once

#include <vector>

#include "platform/ui/controls/Toggle.h"

namespace Tovanel::UI {

using namespace Platform;

// Switches the talk tab's channel from the input bar. Without that tab it does nothing.
class TalkSelectorWindow final : public Component {
  public:
    // Before it is shown.
    void Setup();

    void OnCreated() override;
    // In the order of the tabs.
    FIELDS(_toggles);

  private:
    std::vector<Ref<Toggle>> _toggles;
};

}
