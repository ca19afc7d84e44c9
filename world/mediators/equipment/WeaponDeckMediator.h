/*
 * Offers the server side of weapon decks as callable fields, each taking a success and a failure
 * delegate, so answers come back through callbacks and not as return values. Favourites are
 * addressed by deck slot number. Updating a deck and loading a favourite both answer with a job
 * and its deck, while saving and renaming answer with bare success.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "world/ecs/components/WeaponDeckInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

using FavoriteDeckResponse = Delegate<void(const std::vector<Types::FavoriteDeck>&)>;
using LoadFavoriteDeckResponse = Delegate<void(const Types::JobWithDeck&)>;
using UpdateWeaponDeckResponse = Delegate<void(const Types::JobWithDeck&)>;

// Decks and favourite decks, on the servers.
struct WeaponDeckMediator : NetworkMediator {
    Request<void(const WeaponDeckInfo&, UpdateWeaponDeckResponse, FailedResponse)> RequestUpdateWeaponDeck;
    Query<void(int64_t characterId, FavoriteDeckResponse, FailedResponse)> RequestFavoriteDeckList;
    Request<void(int32_t deckSlotNumber, LoadFavoriteDeckResponse, FailedResponse)> RequestLoadFavoriteDeck;
    Request<void(int32_t deckSlotNumber, SuccessResponse, FailedResponse)> RequestSaveFavoriteDeck;
    Request<void(int32_t deckSlotNumber, const std::string& deckName, SuccessResponse, FailedResponse)>
        RequestChangeFavoriteDeckName;
};

}
