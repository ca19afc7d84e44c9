/*
 * Shared ways of listening to the game server and of searching a grant of items. The subscribing
 * functions return the Subscription for the caller to keep, and the set-by-set one is built on the
 * one for whole grants.
 */
#include "world/mediators/Relay.h"

#include "app/session/AccountAgent.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"

namespace World {

using namespace Types;
using Network::GameServer;

Subscription OnObtained(Delegate<void(const ObtainedResult&)> handler) {
    return GameServer::Instance().ItemProtocol().OnObtainNotification.Add(std::move(handler));
}

Subscription OnObtainedSet(Delegate<void(const ObtainedItemSet&)> handler) {
    // The handler is copied into the lambda, as the parameter is gone by the time a grant arrives.
    return OnObtained([handler](const ObtainedResult& grant) {
        for (const ObtainedItemSet& set : grant.ObtainedItemSets) handler(set);
    });
}

const ObtainedItemSet* FirstSetFor(const ObtainedResult& grant, ObtainedReason reason) {
    for (const ObtainedItemSet& set : grant.ObtainedItemSets) {
        // The pointer leads into the grant and is good only as long as the grant is.
        if (set.ObtainedReason == reason) return &set;
    }
    return nullptr;
}

const ObtainedItemSet* LastSetFor(const ObtainedResult& grant, ObtainedReason reason) {
    const ObtainedItemSet* last = nullptr;
    for (const ObtainedItemSet& set : grant.ObtainedItemSets) {
        // No early return, so that a later set replaces an earlier one: of sets for the reasons A,
        // B, A this gives the third, FirstSetFor the first.
        if (set.ObtainedReason == reason) last = &set;
    }
    return last;
}

Subscription RelayPlayerSkillRecast(const Event<int64_t, int64_t>& event) {
    // The event is held by reference and has to outlive the subscription.
    return GameServer::Instance().SkillProtocol().OnSkillRecastNotification.Add(
        [&event](int64_t casterId, int64_t skillId, int64_t recastEndTime) {
            // Compared at each message, so a change of character needs no new subscription.
            if (casterId == App::AccountAgent::CurrentCharacterId()) event.Raise(skillId, recastEndTime);
        });
}

}
