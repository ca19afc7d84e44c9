#pragma once

#include <cstdint>

#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"
#include "platform/scene/OptionalRef.h"
#include "platform/sound/SoundListener.h"

namespace Tovanel::Sound {

using namespace Platform;

// Of several listeners, the one with the highest priority hears. Nothing uses it yet.
class AudioListenerSwitch final : public Component {
  public:
    OptionalRef<SoundListener> AudioListener;
    int32_t Priority = 0;
    FIELDS(AudioListener, Priority);

    void OnEnabled() override;
    void OnDisabled() override;
};

}
