#pragma once

namespace Platform {

// What stands beside the key in a short table of pairs.
template <class Value>
constexpr Value Lookup(const auto& pairs, const auto& key, Value otherwise) {
    for (const auto& [known, value] : pairs) {
        if (known == key) return value;
    }
    return otherwise;
}

}
