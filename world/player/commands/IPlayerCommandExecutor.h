#pragma once

#include "platform/core/Delegate.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/player/PlayerQueries.h"

namespace World {

// All that a task can do outside itself. Each of these raises a step, whose receivers have run when it
// returns.
class IPlayerCommandExecutor {
  public:
    // Gets the condition of the answer, perhaps inside the request. Of each kind only the latest is called.
    using Response = Delegate<void(int condition)>;

    virtual const PlayerQueries& Field() const = 0;
    // Its task runs in place of the main one until it has finished.
    virtual void ExecuteSubCommand(std::shared_ptr<IPlayerCommand> command) = 0;
    virtual void AddHarvestTaskIfReserveTaskEmpty(int64_t harvestUnitId) = 0;

    virtual void ReserveMoveDestination(PlayerMoveToDestinationCommand& command) = 0;
    virtual void CancelReserveMoveDestination(PlayerMoveToDestinationCommand& command) = 0;
    virtual void MoveToDestination(PlayerMoveToDestinationCommand& command) = 0;
    virtual void ForceMoveToDestination(PlayerForceMoveToDestinationCommand& command) = 0;
    virtual void StopMove() = 0;

    virtual void SelectTarget(PlayerSelectTargetCommand command) = 0;
    virtual void RequestJoinSkirmish(PlayerJoinSkirmishCommand command, Response response) = 0;
    virtual void RequestLeaveSkirmish(PlayerLeaveSkirmishCommand command, Response response) = 0;
    virtual void RequestWithdrawWeapon(PlayerWithdrawWeaponCommand& command) = 0;

    virtual void ReserveUseWeaponSkill(PlayerUseWeaponSkillCommand& command) = 0;
    virtual void RequestUseWeaponSkill(PlayerUseWeaponSkillCommand& command, Response response) = 0;
    virtual void UseWeaponSkillCanceled(PlayerUseWeaponSkillCommand& command) = 0;

    virtual void ReserveUseFood(PlayerUseFoodCommand& command) = 0;
    virtual void RequestUseFood(PlayerUseFoodCommand& command, Response response) = 0;
    virtual void UseFoodCanceled(PlayerUseFoodCommand& command) = 0;

    virtual void RequestBeginHarvest(PlayerHarvestCommand& command, Response response) = 0;
    virtual void RequestEndHarvest(PlayerHarvestCommand& command, Response response) = 0;
    virtual void EndHarvest(PlayerHarvestCommand& command) = 0;

    virtual void RequestUseEmotion(PlayerUseEmotionCommand& command, Response response) = 0;
    virtual void RequestCancelEmotion(PlayerUseEmotionCommand& command, Response response) = 0;

  protected:
    ~IPlayerCommandExecutor() = default;
};

}
