/*
 * Sends the player's requests to join and to leave a fight, and sorts each reply into success or
 * failure. The handlers are free functions that keep no state: the target and the callbacks travel
 * in the lambda given to the protocol, by copy, so they still exist when the reply comes.
 */
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/battle/PlayerSkirmishMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Skirmishes() { return GameServer::Instance().BattleGroupProtocol(); }

void OnReceiveJoinSkirmishRequest(int64_t targetUnitId, SuccessResponse success,
                                  JoinSkirmishFailedResponse failed) {
    Log::Info(Format("Join Skirmish Request - {0}", targetUnitId));
    Skirmishes().SendJoinRequest(targetUnitId, [=](BattleGroupJoinRequestResult result) {
        using enum BattleGroupJoinRequestResult;
        // Looks at where the player ends up, not at whether this request changed it: success does
        // not tell the caller which of the two codes came. Every other code goes to failed as it
        // is.
        if (result != Success && result != AlreadyJoinBattleGroup) {
            Log::Info(Format("Join Skirmish Failed - {0} , {1}", targetUnitId, result));
            return failed(result);
        }
        Log::Info(Format("Join Skirmish Success - {0}", targetUnitId));
        success();
    });
}

void OnReceiveLeaveSkirmishRequest(SuccessResponse success, LeaveSkirmishFailedResponse failed) {
    Log::Info("Leave Skirmish Request");
    Skirmishes().SendLeaveRequest([=](BattleGroupLeaveRequestResult result) {
        using enum BattleGroupLeaveRequestResult;
        // The mirror of the join: a caller may ask to leave without first finding out whether the
        // player is in a fight.
        if (result != Success && result != NotJoinBattleGroup) {
            Log::Info(Format("Leave Skirmish Failed - {0}", result));
            return failed(result);
        }
        Log::Info("Leave Skirmish Success");
        success();
    });
}

struct PlayerSkirmishProvider : Provider {
    explicit PlayerSkirmishProvider(PlayerSkirmishMediator& mediator) {
        mediator.RequestJoinSkirmish = OnReceiveJoinSkirmishRequest;
        mediator.RequestLeaveSkirmish = OnReceiveLeaveSkirmishRequest;
    }
};
PROVIDER(PlayerSkirmishProvider, PlayerSkirmishMediator);

}

}
