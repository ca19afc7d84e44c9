/*
 * Keeps each carried dish in one slot by clearing its old place before a new one is filled.
 */
#include "features/items/cooking/FoodSlots.h"

#include <algorithm>

namespace Tovanel::UI {

int32_t FoodSlots::SlotOf(int64_t foodId) const {
    const auto slot = std::ranges::find(Ids, foodId);
    // Empty is ruled out, or it would match the first free slot.
    return foodId == Empty || slot == Ids.end() ? NoSlot : int32_t(slot - Ids.begin());
}

void FoodSlots::Remove(int64_t foodId) { std::ranges::replace(Ids, foodId, Empty); }

void FoodSlots::Put(int64_t foodId, int32_t slot) {
    if (slot == NoSlot) return;
    Remove(foodId);
    Ids.at(size_t(slot)) = foodId;
}

void FoodSlots::Exchange(const Card& source, const Card& destination) {
    const auto placeOf = [this](const Card& card) {
        return card.Slot != NoSlot ? card.Slot : SlotOf(card.FoodId);
    };
    // Both places are read before either dish moves. With 5, 7, Empty, exchanging 5 and 7 gives
    // first Empty, 5, Empty and then 7, 5, Empty.
    const int32_t from = placeOf(source), to = placeOf(destination);
    Put(source.FoodId, to);
    Put(destination.FoodId, from);
}

}
