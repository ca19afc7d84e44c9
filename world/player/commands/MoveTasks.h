#pragma once

#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// Walks to a tapped point. A newer tap changes its destination.
class MoveToDestinationTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerMoveToDestinationCommand;
    MoveToDestinationTask(IPlayerCommandExecutor& parent, Command& command);

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    void ForceEnd() override { Parent.CancelReserveMoveDestination(*_command); }
    void ChangeDestination(Command& command);
    void EndMove();

  private:
    std::shared_ptr<Command> _command;
    bool _hasSetOff = false;
};

// A walk that nothing redirects: back from a way out that is closed.
class ForceMoveToDestinationTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerForceMoveToDestinationCommand;
    ForceMoveToDestinationTask(IPlayerCommandExecutor& parent, Command& command)
        : PlayerCommandExecuteTask(parent), _command(command.Kept()) {}

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand&) override { return ReserveAsNextTask; }

  private:
    const std::shared_ptr<Command> _command;
};

// Takes a target; a harvest point is then harvested.
class SelectTargetTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerSelectTargetCommand;
    SelectTargetTask(IPlayerCommandExecutor& parent, Command& command)
        : PlayerCommandExecuteTask(parent), _command(command.Kept()) {}

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand&) override { return Success; }

  private:
    const std::shared_ptr<Command> _command;
};

// Stands still while the weapon is put away.
class WithdrawWeaponTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerWithdrawWeaponCommand;
    WithdrawWeaponTask(IPlayerCommandExecutor& parent, Command& command)
        : PlayerCommandExecuteTask(parent), _command(command.Kept()) {}

    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand&) override { return ReserveAsNextTask; }

  private:
    const std::shared_ptr<Command> _command;
    std::optional<double> _requestedAt;
    bool _isStartedWithdrawWeapon = false;
};

}
