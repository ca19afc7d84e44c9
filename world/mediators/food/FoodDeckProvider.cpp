/*
 * Translates between the server's food deck, whose slots are numbered from one, and the cards and
 * carried foods of the game, indexed from zero. A deck notification becomes a fixed row of cards
 * for the mediator's event, and an update goes the other way, naming each slot. Skill recasts are
 * relayed beside them.
 */
#include <algorithm>

#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/food/FoodDeckMediator.h"
#include "world/mediators/food/KnownFoodItems.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Provisions() { return GameServer::Instance().FoodProtocol(); }

constexpr int32_t SlotCount = 3;  // numbered from 1 on the wire

FoodCardList ToActiveFoodDeck(const GmclFoodDeck& deck) {
    FoodCardList cards(SlotCount);
    for (int32_t i = 0; i < SlotCount; ++i) {
        // Slots are found by number and not by position, so their order does not matter and some
        // may be missing. If only slot 2 holds a known food, the cards are null, card, null.
        auto* const slot = FirstWith(deck.DeckSlots, &GmclFoodDeckSlot::SlotNumber, i + 1);
        if (!slot || !slot->FoodSkill) continue;
        const GmclFoodSkill& skill = *slot->FoodSkill;
        // A food unknown to master data leaves its card null, just like an empty slot; only the
        // log tells the two apart.
        if (HasMasterRow(skill.Food))
            cards[i] = std::make_shared<ActivatableFood>(skill.Food, skill.SkillId, skill.AvailableCount);
    }
    return cards;
}

std::vector<FoodDeckSlotForUpdate> ToFoodDeck(const CarriedFoods& foods) {
    std::vector<FoodDeckSlotForUpdate> slots;
    for (int32_t i = 0; i < SlotCount; ++i) {
        // Each of the three slots is sent, filled or not. Given a single food with Id 70, slot 1
        // carries 70 and slots 2 and 3 go out with FoodId untouched. The size test allows a short
        // list, and entries past the third are ignored.
        slots.push_back({.SlotNumber = i + 1});
        if (i < std::ssize(foods) && foods[i]) slots.back().FoodId = foods[i]->Id;
    }
    return slots;
}

void OnReceiveUpdateActiveFoodDeck(const CarriedFoods& foods, SuccessResponse success,
                                   FailedResponse failed) {
    Provisions().SendDeckUpdateRequest(ToFoodDeck(foods), [=](int64_t code) {
        if (Succeeded(code, failed, "Failed to update food deck. error<{0}>")) success();
    });
}

struct FoodDeckProvider : Provider {
    explicit FoodDeckProvider(FoodDeckMediator& mediator) {
        mediator.RequestUpdateActiveFoodDeck = OnReceiveUpdateActiveFoodDeck;
        Keep(Provisions().OnDeckNotification.Add(
            [&](const GmclFoodDeck& deck) { mediator.NotifyActiveFoodDeck.Raise(ToActiveFoodDeck(deck)); }));
        Keep(RelayPlayerSkillRecast(mediator.NotifyPlayerSkillRecast));
    }
};
PROVIDER(FoodDeckProvider, FoodDeckMediator);

}

}
