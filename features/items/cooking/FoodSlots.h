#pragma once

#include <array>
#include <cstdint>

namespace Tovanel::UI {

// The dishes that the player carries, by the ids of their stacks. None stands in two slots.
struct FoodSlots {
    static constexpr int64_t Empty = -1;
    static constexpr int32_t Count = 3, NoSlot = -1;

    // What a card on the page of the deck stands for: a slot, empty or not, or a dish of the list.
    struct Card {
        int64_t FoodId = Empty;
        int32_t Slot = NoSlot;
    };

    // NoSlot for one that is not carried.
    int32_t SlotOf(int64_t foodId) const;
    void Remove(int64_t foodId);
    // From wherever it was; what stood there leaves.
    void Put(int64_t foodId, int32_t slot);
    // Each dish takes the place of the other, in the deck or out of it.
    void Exchange(const Card& source, const Card& destination);

    bool operator==(const FoodSlots&) const = default;

    std::array<int64_t, Count> Ids{Empty, Empty, Empty};
};

}
