#pragma once

#include <optional>

#include "server/content/Rows.h"

// The shop and the gacha name their three currencies in enumerations of their own, with the same numbers.
namespace Server {

inline constexpr ItemCategory Currencies[] = {ItemCategory::RozizIvuvo, ItemCategory::GuildCoin,
                                              ItemCategory::Ticket};

// None for a number that is no currency.
inline ItemCategory CurrencyOf(auto kind) {
    return int(kind) >= 1 && int(kind) <= 3 ? Currencies[int(kind) - 1] : ItemCategory::None;
}

template <class Kind>
Kind KindOf(const Item& price) {
    return Kind(price.Category == Currencies[0] ? 1 : price.Category == Currencies[1] ? 2 : 3);
}

// None but for tickets.
inline std::optional<int64_t> MasterIdOf(const Item& price) {
    return price.Category == ItemCategory::Ticket ? std::optional(price.Id) : std::nullopt;
}

// Both say that a currency is lacking by 1000 and its number.
template <class Code>
Code Lacking(const Item& price) {
    return Code(1000 + KindOf<int>(price));
}

}
