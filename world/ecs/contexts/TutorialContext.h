#pragma once

#include "world/ecs/contexts/FieldContext.h"

namespace World {

// The world of a new player's first quests: the main game's, cut down, with the engine that leads the way.
class TutorialContext final : public FieldContext {
  private:
    WorldPlan Plan() const override;
    void OnLowMemory() override;
};

}
