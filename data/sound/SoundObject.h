#pragma once

#include "data/sound/SoundManager.h"
#include "platform/scene/OptionalRef.h"

namespace Tovanel::Sound {

// Plays the source beside it through the sound manager, as long as its object stands.
class SoundObject final : public Component {
  public:
    bool playOnAwake = false;
    OptionalRef<SoundSource> audioSource;  // else the one on its own object
    FIELDS(playOnAwake, audioSource);

    void OnCreated() override;
    void OnDestroyed() override { _handle.Stop(0); }

  private:
    SoundSourceHandle _handle;
};

}
