#pragma once

#include <cstdint>
#include <string>

namespace Tovanel::UI {

// The occasion on which a list of items is put together.
struct Listing {
    // By the servers' clock, in the device's zone.
    static Listing Now(std::string logKey);

    // Whether the player may know of an item without owning it.
    template <class Row>
    bool IsRevealed(const Row& row) const {
        return Ticks >= row.CollectionRevealDatetime && !row.CollectionRevealObtained;
    }

    // The list's key in the ItemUpdateLog, which tells what is new since it was last seen.
    std::string LogKey;
    int64_t Ticks = 0;
};

}
