#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "network/records/Items.h"
#include "world/ecs/components/ActivatableFood.h"
#include "world/mediators/Mediator.h"

namespace World {

// An entry for each slot, which may be empty.
using FoodCardList = std::vector<std::shared_ptr<ActivatableFood>>;
using CarriedFoods = std::vector<std::optional<Types::Food>>;
using ActiveFoodDeckResponse = Delegate<void(const FoodCardList& activeFoodDeck)>;

// The three foods that the player carries into battle, on the servers.
struct FoodDeckMediator : NetworkMediator {
    Event<const FoodCardList&> NotifyActiveFoodDeck;
    Event<int64_t /*skillId*/, int64_t /*recastEndTime*/> NotifyPlayerSkillRecast;
    Request<void(const CarriedFoods&, SuccessResponse, FailedResponse)> RequestUpdateActiveFoodDeck;
};

}
