#pragma once

#include <vector>

#include "data/sound/SoundConfig.h"
#include "platform/scene/Calls.h"
#include "platform/scene/Component.h"

namespace Tovanel::Sound {

// Lowers other sounds while it is started: for stories and films.
class SoundDucker final : public Component {
  public:
    // All categories alike, instead of the list.
    bool DuckEverything = false;
    float Volume = 0.2f;
    float AttackTime = 0.7f;
    float ReleaseTime = 0.7f;
    std::vector<SoundDuckedCategoryDef> DuckedCategoryDefs;
    FIELDS(DuckEverything, Volume, AttackTime, ReleaseTime, DuckedCategoryDefs);

    void StartDucking();
    void StopDucking();
    CALLS(StartDucking, StopDucking);

    std::vector<SoundDuckedCategoryDef> Ducked() const;

  private:
    bool _ducking = false;
};

}
