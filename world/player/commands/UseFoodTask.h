#pragma once

#include "world/ecs/components/ActivatableFood.h"
#include "world/player/commands/UseSkillTask.h"

namespace World {

// Eats a food, or throws it at an enemy. Eating needs no fight and no weapon.
class UseFoodTask final : public UseSkillTask {
  public:
    using Command = PlayerUseFoodCommand;
    UseFoodTask(IPlayerCommandExecutor& parent, Command& command);

    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    // Told of every food that the player has used.
    void UseFoodFinished(int32_t masterFoodId, int32_t masterSkillId);

  private:
    Skill ActiveSkill() const override;
    std::optional<int64_t>& MainTargetUnitId() override { return _command->MainTargetUnitId; }
    void AnnounceReservation() override;
    void AnnounceCancellation() override { Parent.UseFoodCanceled(*_command); }
    void PrepareUnaimed() override;
    bool CanUse() override;
    void RequestUse() override;
    bool HasPlayed() const override { return _isEaten; }

    const std::shared_ptr<Command> _command;
    const std::shared_ptr<ActivatableFood> _activatableFood;
    bool _isReservedUseFood = false, _isEaten = false;
};

}
