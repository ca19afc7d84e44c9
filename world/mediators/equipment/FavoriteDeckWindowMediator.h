#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "world/ecs/components/FavoriteWeaponDeckInfo.h"
#include "world/ecs/components/JobInfo.h"
#include "world/mediators/Mediator.h"

namespace World {

using PlayerFavoriteDeckWindowDataResponse =
    Delegate<void(const std::shared_ptr<JobInfo>& currentJob,
                  const std::vector<std::shared_ptr<FavoriteWeaponDeckInfo>>& decks)>;

// The favourite decks, for their window. Only slots that came with the list can be used.
struct FavoriteDeckWindowMediator : UIMediator {
    Query<void(PlayerFavoriteDeckWindowDataResponse, LogicFailedResponse)> RequestPlayerFavoriteDeckList;
    Request<void(int32_t deckSlotNumber, SuccessResponse, LogicFailedResponse)> RequestLoadPlayerFavoriteDeck,
        RequestSavePlayerFavoriteDeck;
    // Fails with a FavoriteDeckNameUpdateResultCode.
    Request<void(int32_t deckSlotNumber, const std::string& deckName, SuccessResponse, FailedResponse)>
        RequestChangePlayerFavoriteDeckName;
};

}
