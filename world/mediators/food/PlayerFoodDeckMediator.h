/*
 * Lets the screen read the carried foods as cards and send back a changed set as plain foods, one
 * per slot.
 */
#pragma once

#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodDeckMediator.h"

namespace World {

// The carried foods, for the cooking screen.
struct PlayerFoodDeckMediator : UIMediator {
    Query<void(ActiveFoodDeckResponse, LogicFailedResponse)> RequestPlayerActiveFoodDeck;
    Request<void(const CarriedFoods&, SuccessResponse, LogicFailedResponse)>
        RequestPlayerUpdateActiveFoodDeck;
};

}
