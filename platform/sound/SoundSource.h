#pragma once

#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "platform/sound/Mixer.h"

namespace Platform {

// Plays a clip at its object's place. How it sounds is in the fields of Voice, and may change at any moment.
class SoundSource final : public Component, public Voice {
  public:
    Asset<SoundClip> Clip;
    bool PlaysOnCreation = false;
    FIELDS(Clip, Volume, Pitch, Loop, SpatialBlend, MinDistance, MaxDistance, PlaysOnCreation);

    SoundSource();

    // From so many seconds into the clip. Without one, or while the object is hidden, nothing.
    void Play(double from = 0);

    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

  private:
    void BeforeHearing() override;

    bool _hasBegun = false;
};

}
