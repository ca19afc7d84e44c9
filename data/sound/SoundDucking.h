#pragma once

#include <functional>
#include <vector>

#include "data/sound/PerCategory.h"
#include "data/sound/Ramp.h"
#include "data/sound/SoundConfig.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace Tovanel::Sound {

// Lowers categories while something else is to be heard: a sound of a trigger category, or a SoundDucker.
// Where several lower one category, the lowest level holds.
class SoundDucking {
  public:
    // From the present level down; false when there is nothing to lower.
    bool Start(const Ref<Component>& trigger, SoundCategory triggerCategory,
               const std::vector<SoundDuckedCategoryDef>& ducked);
    // Back up to the full level. A trigger that is gone lets go by itself.
    void Stop(const Ref<Component>& trigger);

    void Advance(float seconds, const std::function<bool(SoundCategory)>& isAudible);

    // By which a sound of the category is to be multiplied.
    float Factor(SoundCategory category) const { return _factors[category]; }

  private:
    struct State {
        Ref<Component> Trigger;
        SoundCategory TriggerCategory;
        SoundDuckedCategoryDef What;
        Ramp Level;
        bool IsRestoring = false;

        void Restore();
    };

    std::vector<State> _states;
    PerCategory<float> _factors{1};
};

}
