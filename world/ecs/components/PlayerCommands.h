/*
 * Describes requests to the player's character as small objects, one type for each kind of
 * request. A receiver gets an IPlayerCommand, asks CommandType which kind it is, and can then cast
 * it to the matching struct to read its data. The PlayerCommand template supplies that answer and
 * the means to keep a command beyond the call that brought it. The commands carry data only;
 * carrying them out is left to whoever receives them.
 */
#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "platform/core/Enum.h"

namespace World {

ENUM(PlayerCommandType, (Harvest, 0), (JoinSkirmish, 1), (LeaveSkirmish, 2), (MoveToDestination, 3),
     (MoveToHarvestTarget, 4), (MoveToSkillTarget, 5), (SelectTarget, 6), (StopMove, 7), (UseFood, 8),
     (UseWeaponSkill, 9), (WithdrawWeapon, 10), (UseEmotion, 11), (ForceMoveToDestination, 12));

// What the player's character is asked to do, by a tap, a card or the automatic combat.
struct IPlayerCommand : std::enable_shared_from_this<IPlayerCommand> {
    // Commands are held and destroyed through this base, so the destructor has to be virtual.
    virtual ~IPlayerCommand() = default;
    virtual PlayerCommandType CommandType() const = 0;
};

// Command must be the very struct that derives from this, since Kept casts down to it without a
// check. Type ties the struct to its enum value at compile time, so the two cannot differ between
// objects of one struct.
template <class Command, PlayerCommandType Type>
struct PlayerCommand : IPlayerCommand {
    PlayerCommandType CommandType() const override { return Type; }

    // For a receiver that keeps it: the command itself, or a copy of one that nobody shares.
    std::shared_ptr<Command> Kept() {
        // For a command made on the stack the weak pointer is empty and lock gives null, so a copy
        // is made on the heap. One that a shared_ptr already owns is returned as it is, and all
        // its holders see the same object.
        const auto shared = std::static_pointer_cast<Command>(weak_from_this().lock());
        return shared ? shared : std::make_shared<Command>(static_cast<Command&>(*this));
    }
};

struct PlayerHarvestCommand : PlayerCommand<PlayerHarvestCommand, PlayerCommandType::Harvest> {
    explicit PlayerHarvestCommand(int64_t harvestUnitId = 0) : HarvestUnitId(harvestUnitId) {}
    int64_t HarvestUnitId;
};

struct PlayerJoinSkirmishCommand : PlayerCommand<PlayerJoinSkirmishCommand, PlayerCommandType::JoinSkirmish> {
    explicit PlayerJoinSkirmishCommand(int64_t targetUnitId = 0) : TargetUnitId(targetUnitId) {}
    int64_t TargetUnitId;
};

// Carries no data, as its type is the whole request.
struct PlayerLeaveSkirmishCommand
    : PlayerCommand<PlayerLeaveSkirmishCommand, PlayerCommandType::LeaveSkirmish> {};

struct PlayerMoveToDestinationCommand
    : PlayerCommand<PlayerMoveToDestinationCommand, PlayerCommandType::MoveToDestination> {
    // Without arguments this is a move to the origin that does not count as the player's input.
    explicit PlayerMoveToDestinationCommand(glm::vec3 destination = {}, bool isPlayerInput = false)
        : Destination(destination), IsPlayerInput(isPlayerInput) {}
    glm::vec3 Destination;
    bool IsPlayerInput;  // a tap on the ground, or on the quest's navigation
};

struct PlayerMoveToHarvestTargetCommand
    : PlayerCommand<PlayerMoveToHarvestTargetCommand, PlayerCommandType::MoveToHarvestTarget> {
    explicit PlayerMoveToHarvestTargetCommand(int64_t harvestUnitId = 0) : HarvestUnitId(harvestUnitId) {}
    int64_t HarvestUnitId;
};

struct PlayerMoveToSkillTargetCommand
    : PlayerCommand<PlayerMoveToSkillTargetCommand, PlayerCommandType::MoveToSkillTarget> {
    // Names the skill by its master id and the target by a plain unit id, unlike the commands that
    // use a skill, whose target may be absent.
    explicit PlayerMoveToSkillTargetCommand(int64_t mainTargetUnitId = 0, int32_t masterSkillId = 0)
        : MainTargetUnitId(mainTargetUnitId), MasterSkillId(masterSkillId) {}
    int64_t MainTargetUnitId;
    int32_t MasterSkillId;
};

struct PlayerSelectTargetCommand : PlayerCommand<PlayerSelectTargetCommand, PlayerCommandType::SelectTarget> {
    explicit PlayerSelectTargetCommand(int32_t selectTargetCondition = 0, int64_t targetUnitId = 0)
        : SelectTargetCondition(selectTargetCondition), TargetUnitId(targetUnitId) {}
    // Held as a plain number, so the compiler does not check that it is a valid condition.
    int32_t SelectTargetCondition;  // one of PlayerSelectTargetCondition
    int64_t TargetUnitId;
};

struct PlayerStopMoveCommand : PlayerCommand<PlayerStopMoveCommand, PlayerCommandType::StopMove> {
    explicit PlayerStopMoveCommand(glm::vec3 position = {}) : Position(position) {}
    glm::vec3 Position;
};

struct PlayerUseFoodCommand : PlayerCommand<PlayerUseFoodCommand, PlayerCommandType::UseFood> {
    explicit PlayerUseFoodCommand(std::optional<int64_t> mainTargetUnitId = {}, int32_t masterFoodId = 0,
                                  int64_t skillId = 0)
        : MainTargetUnitId(mainTargetUnitId), MasterFoodId(masterFoodId), SkillId(skillId) {}
    // Empty when no main target is named, which differs from a target whose id is 0.
    std::optional<int64_t> MainTargetUnitId;
    int32_t MasterFoodId;
    int64_t SkillId;
};

struct PlayerUseWeaponSkillCommand
    : PlayerCommand<PlayerUseWeaponSkillCommand, PlayerCommandType::UseWeaponSkill> {
    explicit PlayerUseWeaponSkillCommand(std::optional<int64_t> mainTargetUnitId = {},
                                         int32_t masterWeaponId = 0, int64_t skillId = 0)
        : MainTargetUnitId(mainTargetUnitId), MasterWeaponId(masterWeaponId), SkillId(skillId) {}
    // As with food, test that it has a value before reading it.
    std::optional<int64_t> MainTargetUnitId;
    int32_t MasterWeaponId;
    int64_t SkillId;
};

struct PlayerWithdrawWeaponCommand
    : PlayerCommand<PlayerWithdrawWeaponCommand, PlayerCommandType::WithdrawWeapon> {};

struct PlayerUseEmotionCommand : PlayerCommand<PlayerUseEmotionCommand, PlayerCommandType::UseEmotion> {
    explicit PlayerUseEmotionCommand(int32_t masterEmotionId = 0) : MasterEmotionId(masterEmotionId) {}
    int32_t MasterEmotionId;
};

// Has the same destination as PlayerMoveToDestinationCommand but no note of the player's input. A
// receiver tells the two apart by CommandType, as neither struct derives from the other.
struct PlayerForceMoveToDestinationCommand
    : PlayerCommand<PlayerForceMoveToDestinationCommand, PlayerCommandType::ForceMoveToDestination> {
    explicit PlayerForceMoveToDestinationCommand(glm::vec3 destination = {}) : Destination(destination) {}
    glm::vec3 Destination;
};

}
