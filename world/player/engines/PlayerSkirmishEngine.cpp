/*
 * Answers the player's commands to join or leave a fight. What can be settled from the client's
 * own state, such as a fight he is already in or one that is full, is told to the sequencer at
 * once; the rest goes to the server and is told when the answer comes. All paths end in Tell,
 * which gives the sequencer one outcome for the command. Failed joins may also show the player a
 * notification, depending on the cause.
 */
#include "data/events/DialogEvents.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/mediators/battle/PlayerSkirmishMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

using enum PlayerSkirmishCondition::Value;
using Tovanel::Events::SimpleNotificationEvent;
using JoinResult = Types::BattleGroupJoinRequestResult;
using LeaveResult = Types::BattleGroupLeaveRequestResult;

constexpr JoinResult Unanswered{-1};
// The second is for a lack of room, whether found here or reported by the server; the first is for
// the other refusals that the player is told of.
constexpr int32_t CannotJoinNotification = 80010000, NoRoomNotification = 80010001;

// Joins and leaves fights, and asks the server only where the answer is not plain.
class PlayerSkirmishEngine : public Engine,
                             public Steps<PlayerJoinSkirmishCommand, PlayerLeaveSkirmishCommand> {
  public:
    using Engine::Engine;

    void Step(PlayerJoinSkirmishCommand& command, int) override {
        const int64_t target = command.TargetUnitId;
        // Comes before the check for invincibility, so a player who is already in this fight gets
        // a success even while invincible.
        if (target == PlayerId() || _field.IsFightingWith(target))
            return Tell(command, RequestJoinSkirmishSuccess);

        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        // Without a state node nothing is known against joining, and the command goes on.
        if (player && player->State->CurrentState == PlayerState::SystemInvincible)
            return Refuse(command, "player is invincible.");

        const Ref<ISkirmishComponent> skirmish = _field.SkirmishOf(target);
        // With a MaxCapacity of 4, a CurrentCapacity of 4 is refused here and 3 goes on to the
        // server. A skirmish without an owner is not judged by its numbers; the server decides.
        if (skirmish && skirmish->HasOwner() && skirmish->CurrentCapacity >= skirmish->MaxCapacity) {
            SimpleNotificationEvent::Post(NoRoomNotification);
            return Refuse(command, "skirmish that player want to join already reached maxCapacity.");
        }
        // Command and skirmish are captured by value, so the result is written to the skirmish
        // found at the time of asking, even if the target belongs to another by then.
        const auto answered = [this, command, skirmish](JoinResult result) {
            if (skirmish) skirmish->LastJoinRequestResult = result;
            OnJoinAnswered(command, result);
        };
        // The success callback gets no result, so it supplies Success itself, and both ways run
        // through the same handler.
        AskServer<JoinResult>(
            *this, _server.RequestJoinSkirmish, [answered] { answered(JoinResult::Success); }, answered,
            target);
    }

    void Step(PlayerLeaveSkirmishCommand& command, int) override {
        // Out of combat there is nothing to leave, which counts as success without a request.
        if (!_field.IsUnitInCombat(PlayerId())) return Tell(command, RequestLeaveSkirmishSuccess);
        AskServer<LeaveResult>(
            *this, _server.RequestLeaveSkirmish,
            [this, command] { Tell(command, RequestLeaveSkirmishSuccess); },
            [this, command](LeaveResult result) {
                Log::Error(Format("failed request to leave skirmish. <{0}>", result));
                Tell(command, RequestLeaveSkirmishFailed);
            });
    }

  private:
    // Turns the server's result into an outcome and decides what the player sees. For example,
    // AlreadyJoinBattleGroup is logged and fails the command but posts nothing, while
    // NotEnoughSpace also posts NoRoomNotification.
    void OnJoinAnswered(const PlayerJoinSkirmishCommand& command, JoinResult result) {
        if (result == JoinResult::Success) return Tell(command, RequestJoinSkirmishSuccess);
        // His last blow has won the quest while he turned to the next foe: no trouble to tell him of.
        if (result == JoinResult::SystemInvincible) return Tell(command, RequestJoinSkirmishFailed);
        // Where no answer has come in time, he may be in it all the same.
        if (result != JoinResult::AlreadyJoinBattleGroup && result != Unanswered)
            SimpleNotificationEvent::Post(result == JoinResult::NotEnoughSpace ? NoRoomNotification
                                                                               : CannotJoinNotification);
        Refuse(command, Format("failed request to join skirmish. <{0}>", result));
    }

    void Refuse(const PlayerJoinSkirmishCommand& command, const std::string& why) {
        Log::Error(why);
        Tell(command, RequestJoinSkirmishFailed);
    }

    // Takes a copy, so that the const commands held by the lambdas or passed by Refuse reach the
    // sequencer as objects of their own, whichever of the two types they have.
    void Tell(auto command, int outcome) { _playerSkirmishSequencer.Next(this, command, outcome); }

    const PlayerQueries _field{nodesDB};
    PlayerSkirmishMediator& _server = Get<PlayerSkirmishMediator>();
    PlayerSkirmishSequencer& _playerSkirmishSequencer = Get<PlayerSkirmishSequencer>();
};
ENGINE(PlayerSkirmishEngine);

}

}
