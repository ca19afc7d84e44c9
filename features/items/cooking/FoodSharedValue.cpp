/*
 * Loads the carried foods into an editable deck and sends the deck back when it has changed. Three
 * copies tell the states apart: WorkingDeck is edited, _activeDeck was last sent and _savedDeck
 * was last accepted. Load must succeed first, or a flush sends nothing.
 */
#include "features/items/cooking/FoodSharedValue.h"

#include "data/events/DialogEvents.h"
#include "platform/scene/ComponentFields.h"
#include "world/ecs/components/ActivatableFood.h"

namespace Tovanel::UI {

COMPONENT(FoodSharedValue);

namespace {

constexpr int32_t NotSavedNotificationId = 50000001;

}

Routine<> FoodSharedValue::Load() {
    _deck.Register();
    const auto foods = co_await Ask(_deck->RequestPlayerActiveFoodDeck);
    if (!foods) co_return;
    for (size_t slot = 0; slot < std::min(foods->size(), WorkingDeck.Ids.size()); ++slot)
        WorkingDeck.Ids[slot] = (*foods)[slot] ? (*foods)[slot]->FoodInstanceId : FoodSlots::Empty;
    _activeDeck = _savedDeck = WorkingDeck;
}

void FoodSharedValue::FlushPlayerUpdateActiveFoodDeck(Delegate<void(bool)> done) {
    if (!IsFoodDeckDirty()) return done(true);
    // Set before sending, so that a second flush of the same deck sends nothing.
    _activeDeck = WorkingDeck;
    World::CarriedFoods foods;
    for (const int64_t id : WorkingDeck.Ids) {
        std::optional<Types::Food>& food = foods.emplace_back();
        // An empty slot stays in the list as nullopt, which keeps the later foods at their places.
        if (id != FoodSlots::Empty) food.emplace().Id = id;
    }
    // The kitchen may have closed by then.
    const Ref<FoodSharedValue> self = this;
    const auto saved = [self, sent = WorkingDeck, done] {
        if (self) self->_savedDeck = sent;
        done(true);
    };
    const auto failed = [self, sent = WorkingDeck, done] {
        Events::SimpleNotificationEvent::Post(NotSavedNotificationId);
        if (self) self->Revert(sent);
        done(false);
    };
    // A request turned down at once takes the same path as a later failure.
    if (!_deck->RequestPlayerUpdateActiveFoodDeck(foods, saved, failed)) failed();
}

void FoodSharedValue::Revert(const FoodSlots& refused) {
    // A newer one is on its way.
    if (_activeDeck != refused) return;
    _activeDeck = WorkingDeck = _savedDeck;
    OnReverted.Raise();
}

}
