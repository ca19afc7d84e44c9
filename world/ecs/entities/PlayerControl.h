#pragma once

#include <memory>

#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/PlayerState.h"
#include "world/ecs/entities/PlainFactory.h"

// What the player is doing and is about to do. A world has it once, apart from the player's unit.
namespace World {

class PlayerCommandExecuteTask;

struct IPlayerCommandComponent : virtual IComponent {
    std::shared_ptr<IPlayerCommand> ReserveCommand;
    std::shared_ptr<PlayerCommandExecuteTask> InprogressMainTask, InprogressSubTask, ReserveTask;
    int64_t LastExecuteFrame = 0;

    // No other command takes the place of a withdrawal of the weapon; none clears it.
    void SetReserveCommand(std::shared_ptr<IPlayerCommand> command);
    bool IsBusy() const { return InprogressMainTask || InprogressSubTask || ReserveTask; }
};

struct IPlayerStateComponent : virtual IComponent {
    Event<PlayerState> OnPlayerStateChanged;
    PlayerState CurrentState = PlayerState::Idle;
    bool IsWarpRequesting = false;  // no move is sent meanwhile

    void SetCurrentState(PlayerState state);
};

struct IPlayerAIComponent : virtual IComponent {
    Event<PlayerAIType> OnPlayerAITypeChanged;
    PlayerAIType AIType = PlayerAIType::Manual;

    void SetAIType(PlayerAIType type);
};

struct PlayerCommandNode : Node {
    Ref<IPlayerCommandComponent> Command;
    FIELDS(Command);
};

struct PlayerStateNode : Node {
    Ref<IPlayerStateComponent> State;
    FIELDS(State);
};

struct PlayerAINode : Node {
    Ref<IPlayerAIComponent> AI;
    FIELDS(AI);
};

struct PlayerAIFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    void Build();
};

}
