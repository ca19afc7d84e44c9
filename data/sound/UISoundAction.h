#pragma once

#include <string>

#include "platform/scene/Calls.h"
#include "platform/scene/Component.h"

namespace Tovanel::Sound {

using namespace Platform;

// Lets buttons and animations play a sound of the interface.
class UISoundAction final : public Component {
  public:
    std::string SoundName;
    FIELDS(SoundName);

    // Its own sound where none is named.
    void PlaySound(const std::string& soundName = {});
    CALLS(PlaySound);
};

}
