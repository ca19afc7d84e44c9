/*
 * Assigns the two card requests and turns the game server's skill and character notifications into
 * the mediator's events. A request goes out with both delegates copied into the lambda for its
 * answer, which calls one of them when the result arrives. The provider keeps the subscriptions,
 * so they end with it.
 */
#include "data/records/RecordConverters.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/battle/ActiveWeaponDeckMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

auto& Hand() { return GameServer::Instance().SkillProtocol(); }

void OnReceiveDrawWeaponCardRequest(int32_t slotIndex, DrawWeaponCardSuccessResponse success,
                                    DrawWeaponFailedResponse failed) {
    // The server gets slots counted from 1: slotIndex 0 goes out as 1. The log lines show this
    // number too, not the index.
    const int64_t slotNumber = int64_t(slotIndex) + 1;
    Log::Info(Format("Request DrawWeaponCard [{0}]", slotNumber));
    Hand().SendDrawWeaponSkillRequest(
        slotNumber, [=](int64_t masterWeaponId, int64_t skillId, DrawWeaponSkillRequestResult result) {
            if (result == DrawWeaponSkillRequestResult::Success)
                return success(int32_t(masterWeaponId), skillId);
            // Not done through Succeeded, whose log line has room for the result alone, while this
            // one names the slot as well.
            Log::Error(Format("Failed to request DrawWeaponCard slot[{0}] reason<{1}>", slotNumber, result));
            failed(result);
        });
}

void OnReceiveTrashWeaponCardHandRequest(TrashWeaponCardHandSuccessResponse success,
                                         LogicFailedResponse failed) {
    Hand().SendTrashWeaponSkillRequest([=](int64_t resetTime, TrashWeaponSkillRequestResult result) {
        // This failure delegate takes no code, so the result itself goes no further than the log.
        if (Succeeded(result, failed, "Failed to request trashWeaponCardHand reason<{0}>"))
            success(resetTime);
    });
}

struct ActiveWeaponDeckProvider : Provider {
    explicit ActiveWeaponDeckProvider(ActiveWeaponDeckMediator& mediator) {
        mediator.RequestDrawWeaponCard = OnReceiveDrawWeaponCardRequest;
        mediator.RequestTrashWeaponCardHand = OnReceiveTrashWeaponCardHandRequest;

        auto& character = GameServer::Instance().CharacterProtocol();
        // The mediator is captured by reference and has to stay in its place for as long as the
        // subscription is kept.
        Keep(character.OnDeckReloadNotification.Add([&](const GmclActiveDeck& deck) {
            mediator.NotifyActiveDeckReload.Raise(ToActiveDeckInfo(deck));
        }));
        // The job that comes with the deck is not passed on.
        Keep(character.OnMainDeckNotification.Add([&](const JobWithDeck&, const GmclActiveDeck& deck) {
            mediator.NotifyPlayerActiveWeaponDeckDataSync.Raise(ToActiveDeckInfo(deck));
        }));
        // Recasts of other casters are filtered out on the way, which is why the event carries no
        // caster.
        Keep(RelayPlayerSkillRecast(mediator.NotifyPlayerSkillRecast));
        Keep(Relay(Hand().OnUpdateWeaponSkillCostCorrectionNotification,
                   mediator.NotifyWeaponSkillCostCorrectionUpdate));
    }
};
PROVIDER(ActiveWeaponDeckProvider, ActiveWeaponDeckMediator);

}

}
