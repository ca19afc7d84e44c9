/*
 * Forwards changes of level, job and name from the server's character notifications to the
 * mediator. A level-up of the player's own character is also reported to the ad SDK.
 */
#include "app/session/AccountAgent.h"
#include "app/session/analytics/AdSdk.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/units/UnitInformationMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

struct UnitInformationProvider : Provider {
    explicit UnitInformationProvider(UnitInformationMediator& mediator) {
        auto& character = GameServer::Instance().CharacterProtocol();
        Keep(character.OnJobLevelUpNotification.Add([&](int64_t unitId, int64_t masterJobId, int32_t level) {
            mediator.NotifyCharacterLevelUp.Raise(unitId, level);
            // The notification comes for other characters too, and their levels mustn't count as
            // the player's achievements.
            if (unitId == AccountAgent::CurrentCharacterId())
                App::AdSdk::SendJobLevelAchievedEvent(masterJobId, level);
        }));
        Keep(character.OnJobChangeNotification.Add([&](int64_t unitId, int64_t masterJobId, int32_t level) {
            // The server sends the job before the level, but the event takes the level first. Both
            // are integers, so a mix-up would still compile.
            mediator.NotifyCharacterInformationUpdated.Raise(unitId, level, int32_t(masterJobId));
        }));
        Keep(character.OnAvatarUpdateNotification.Add(
            [&](int64_t unitId, const std::string& name, const Avatar&) {
                // Just the name is used; the avatar that comes with it is dropped.
                mediator.NotifyCharacterNameUpdated.Raise(unitId, name);
            }));
    }
};
PROVIDER(UnitInformationProvider, UnitInformationMediator);

}

}
