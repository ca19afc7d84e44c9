/*
 * Keeps the player's reserved command, state and AI mode on one singleton entity, where a single
 * object serves all three nodes. Each of the state and AI setters raises its event only when the
 * value really changes.
 */
#include "world/ecs/entities/PlayerControl.h"

namespace World {

namespace {

struct PlayerAIImplementer final : Implementer,
                                   IPlayerCommandComponent,
                                   IPlayerStateComponent,
                                   IPlayerAIComponent {};
struct PlayerAIDescriptor : Descriptor<PlayerCommandNode, PlayerStateNode, PlayerAINode> {};

}

void IPlayerCommandComponent::SetReserveCommand(std::shared_ptr<IPlayerCommand> command) {
    if (command && ReserveCommand && ReserveCommand->CommandType() == PlayerCommandType::WithdrawWeapon)
        return;
    ReserveCommand = std::move(command);
}

void IPlayerStateComponent::SetCurrentState(PlayerState state) {
    // The new state is stored before the event goes out, so a listener that reads CurrentState
    // already finds it. Setting Idle on Idle raises nothing.
    if (std::exchange(CurrentState, state) != state) OnPlayerStateChanged.Raise(state);
}

void IPlayerAIComponent::SetAIType(PlayerAIType type) {
    if (std::exchange(AIType, type) != type) OnPlayerAITypeChanged.Raise(type);
}

void PlayerAIFactory::Build() { nodesDB.BuildSingletonEntity<PlayerAIDescriptor, PlayerAIImplementer>(); }

}
