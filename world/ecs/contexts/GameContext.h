#pragma once

#include "world/ecs/contexts/FieldContext.h"

namespace World {

// The world of the main game. It starts once the game server is connected.
class GameContext final : public FieldContext {
  public:
    void OnQuit() override;

  private:
    WorldPlan Plan() const override;
    bool MayStart() const override;
    Platform::Routine<> ClearResources() override;
};

}
