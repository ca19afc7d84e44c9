#pragma once

#include <cstdint>
#include <optional>

#include "network/records/Items.h"
#include "platform/core/Each.h"

namespace World {

// The difference of two amounts from a server: absurd ones wrap around instead of overflowing.
inline int64_t Gain(int64_t before, int64_t after) { return int64_t(uint64_t(after) - uint64_t(before)); }

// One holding before and after a grant, whatever its kind calls the two.
template <class Item>
struct Change {
    const std::optional<Item>& Before;
    const Item& After;

    bool IsNew() const { return !Before; }
    bool IsLevelUp() const { return Before && Before->Level < After.Level; }
    int64_t Gained() const { return Gain(Before ? Before->Amount : 0, After.Amount); }
};

#define CHANGE_OF(Item)                                                          \
    inline Change<Types::Item> ChangeOf(const Types::Obtained##Item& obtained) { \
        return {obtained.Before##Item, obtained.After##Item};                    \
    }
EACH(CHANGE_OF, Weapon, Armor, Accessory, Food, FoodMaterial, FoodRecipe, Ticket, ExperienceMaterial)
#undef CHANGE_OF

}
