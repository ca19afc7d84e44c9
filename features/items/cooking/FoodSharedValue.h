#pragma once

#include "features/items/cooking/FoodSlots.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/food/PlayerFoodDeckMediator.h"

namespace Tovanel::UI {

// The food deck while the kitchen is open.
class FoodSharedValue final : public UIBehaviour {
  public:
    Routine<> Load();
    // Without the servers' deck there is nothing to edit, and nothing is ever sent.
    bool IsLoaded() const { return _activeDeck.has_value(); }
    bool IsFoodDeckDirty() const { return _activeDeck && *_activeDeck != WorkingDeck; }
    // Until the servers have answered what they were sent.
    bool IsOnItsWay() const { return _activeDeck && *_activeDeck != _savedDeck; }
    // Sends the working deck if it has changed, and calls back with whether the servers have it. The player
    // is told of a failure; it is not tried again, and the working deck goes back to what the servers have.
    void FlushPlayerUpdateActiveFoodDeck(Delegate<void(bool)> done = {});

    FoodSlots WorkingDeck;
    Event<> OnReverted;

  private:
    void Revert(const FoodSlots& refused);

    World::Receiver<World::PlayerFoodDeckMediator> _deck;
    // As the servers were last told, and as they last agreed.
    std::optional<FoodSlots> _activeDeck;
    FoodSlots _savedDeck;
};

}
