/*
 * Fills the deck mediator's requests with handlers that go to the servers and turn each reply into
 * the caller's success or failure. The favourite list has a character request of its own, while
 * updating, loading, saving and renaming go through the game server's protocols. Each reply passes
 * through Succeeded first, and success is called only when that returns true. The handlers keep no
 * state: what a reply needs is copied into its lambda.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/WeaponDeckMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Decks() { return GameServer::Instance().CharacterDeckProtocol(); }

void OnReceiveUpdateWeaponDeckRequest(const WeaponDeckInfo& deck, UpdateWeaponDeckResponse success,
                                      FailedResponse failed) {
    // The reply also brings an active deck, left unnamed because the mediator's answer has room
    // only for the stored job and deck.
    GameServer::Instance().CharacterProtocol().SendDeckUpdateRequest(
        deck.ToGmclDeck(),
        [=](int64_t code, const std::optional<JobWithDeck>& stored, const std::optional<GmclActiveDeck>&) {
            // The stored deck is optional, so a good code is not enough: Carries must hold too
            // before the dereference. The && keeps the order, so a refused code never reaches
            // Carries, which is also given the failure delegate.
            if (Succeeded(code, failed) && Carries(stored, failed)) success(*stored);
        });
}

void OnReceiveFavoriteDeckListRequest(int64_t characterId, FavoriteDeckResponse success,
                                      FailedResponse failed) {
    CharacterFavoriteDeckListRequest({characterId})
        .Send([=](const CharacterFavoriteDeckListResponse& response) {
            // Data is read only once Succeeded has returned true, so this test must stay ahead of
            // the dereference.
            if (Succeeded(response, failed, "CharacterFavoriteDeckListRequest Failed : {0}"))
                success(OrEmpty(response.Data->FavoriteDecks));
        });
}

void OnReceiveLoadFavoriteDeckRequest(int32_t slot, LoadFavoriteDeckResponse success, FailedResponse failed) {
    Decks().SendFavoriteDeckLoadRequest(
        slot, [=](int64_t code, const JobWithDeck& loaded, const GmclActiveDeck&) {
            if (Succeeded(code, failed, "Failed to load favoriteDeck error<{0}>")) success(loaded);
        });
}

void OnReceiveSaveFavoriteDeckRequest(int32_t slot, SuccessResponse success, FailedResponse failed) {
    Decks().SendFavoriteDeckSaveRequest(slot, [=](int64_t code) {
        if (Succeeded(code, failed, "Failed to save favoriteDeck error<{0}>")) success();
    });
}

void OnReceiveChangeFavoriteDeckNameRequest(int32_t slot, const std::string& name, SuccessResponse success,
                                            FailedResponse failed) {
    // Renaming reports an enum of its own where loading and saving report an int64_t; Succeeded
    // takes either.
    Decks().SendFavoriteDeckNameUpdateRequest(slot, name, [=](FavoriteDeckNameUpdateResultCode code) {
        if (Succeeded(code, failed, "Failed to change favoriteDeckName error<{0}>")) success();
    });
}

struct WeaponDeckProvider : Provider {
    explicit WeaponDeckProvider(WeaponDeckMediator& mediator) {
        mediator.RequestUpdateWeaponDeck = OnReceiveUpdateWeaponDeckRequest;
        mediator.RequestFavoriteDeckList = OnReceiveFavoriteDeckListRequest;
        mediator.RequestLoadFavoriteDeck = OnReceiveLoadFavoriteDeckRequest;
        mediator.RequestSaveFavoriteDeck = OnReceiveSaveFavoriteDeckRequest;
        mediator.RequestChangeFavoriteDeckName = OnReceiveChangeFavoriteDeckNameRequest;
    }
};
PROVIDER(WeaponDeckProvider, WeaponDeckMediator);

}

}
