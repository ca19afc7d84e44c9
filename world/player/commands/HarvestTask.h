#pragma once

#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// Walks into the area of a harvest point, leaves the fight, and harvests until something else is wanted.
class HarvestTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerHarvestCommand;
    HarvestTask(IPlayerCommandExecutor& parent, Command& command)
        : PlayerCommandExecuteTask(parent), _command(command.Kept()) {}

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    void ForceEnd() override;

    // For a harvest that the server has begun by itself.
    void SkipToHarvesting();
    void RequestEnd();
    void OnServerEnded();

  private:
    enum class HarvestStep {
        Prepare,
        RequestLeaveSkirmish,
        RequestBeginHarvest,
        Harvesting,
        RequestEndHarvest,
        EndHarvest
    };

    void Enter();
    void Prepare();
    void OnBeginAnswered(int condition);
    void End();

    const std::shared_ptr<Command> _command;
    TaskSteps<HarvestStep> _steps;
    bool _isHarvesting = false;  // as the server sees it
};

}
