#pragma once

#include "ui/cards/CardViewBase.h"

namespace Tovanel::UI {

// The card of an item as rewards show it.
struct RewardFace : CardFace {
    // The log tells a missing row in the words of the screen that asked.
    enum class Asker { Reveal, Card };
    static std::optional<RewardFace> Of(Types::ItemCategory category, int32_t masterId, Asker asker);
    // For whom armour and accessories are shown.
    static Types::Race Wearer();

    // Relic for an accessory that is one.
    Types::ItemCategory Category{};
    // A recipe has the name of what it makes.
    std::string Name;

    bool IsRare() const { return Rarity >= Types::Rarity::Platinum; }
};

}
