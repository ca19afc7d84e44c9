/*
 * Joins the battle panel's food cards to the game: events bring changes to the deck, single cards,
 * combat, health and usability, and the panel asks back for the deck or to select a card.
 */
#pragma once

#include <memory>

#include "world/ecs/components/ActivatableFood.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/food/FoodDeckMediator.h"

namespace World {

// The food cards on the battle panel.
struct ActiveFoodPanelMediator : UIMediator {
    using Card = std::shared_ptr<ActivatableFood>;

    Event<const FoodCardList&> NotifyPlayerActiveFoodDeckUpdate;
    Event<const Card&> NotifySelectFoodCard, NotifyDeselectFoodCard, NotifyUseFoodCard, NotifyObtainFood,
        NotifyStartRecastFoodCard;
    Event<bool /*isInCombat*/> NotifyCombatStatusChanged;
    Event<bool /*isUsable*/> NotifyPanelUsableStateChanged;
    Event<bool /*isLow*/> NotifyHealthChanged;

    Query<void(ActiveFoodDeckResponse, LogicFailedResponse)> RequestPlayerActiveFoodDeck;
    // Answers at once with a bool, unlike the query above.
    Request<bool(const Card&)> RequestSelectFoodCard;
};

}
