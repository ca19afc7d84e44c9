#pragma once

#include <vector>

#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// The sub task that walks up to a target, and after it, until a skill would reach it from a place where the
// player and others are seen.
class MoveToSkillTargetTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerMoveToSkillTargetCommand;
    MoveToSkillTargetTask(IPlayerCommandExecutor& parent, Command& command);

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;

  private:
    bool GivesWayTo(IPlayerCommand& command) const;

    const int64_t _targetId;
    glm::vec3 _range{0};
    std::optional<glm::vec3> _lastTargetPosition;
    // He is in reach, and goes on to the end of his way.
    bool _isMakingRoom = false;
};

// The sub task that walks to some spot in the area of a harvest point.
class MoveToHarvestTargetTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerMoveToHarvestTargetCommand;
    MoveToHarvestTargetTask(IPlayerCommandExecutor& parent, Command& command);

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    void EndMove();

  private:
    InterruptResult OnSelection(const PlayerSelectTargetCommand& selection);
    InterruptResult StopAndGiveWay();

    const int64_t _harvestUnitId;
    glm::vec3 _destination{0};
};

}
