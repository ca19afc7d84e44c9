/*
 * Small helpers that work on whatever container offers the calls they make, and keep no state.
 * First and Last hand out references into the list and throw when it is empty, while
 * GetOrOtherwise and ToString return values of their own.
 */
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "foundation/Throw.h"
#include "platform/core/Format.h"
#include "platform/frame/Random.h"

// What the standard algorithms don't say in a word. A list may be any container.
namespace Foundation::inline Extensions::EnumerableExtensions {

template <class List>
bool IsNullOrEmpty(const List& list) {
    return list.empty();
}
// An optional that holds no list counts as empty.
template <class List>
bool IsNullOrEmpty(const std::optional<List>& list) {
    return !list || list->empty();
}

template <class List>
auto& First(List& list) {
    if (list.empty()) Throw::InvalidOperationException(ExceptionMessage::InvalidOperation_EmptyList);
    return *list.begin();
}
template <class List>
auto& Last(List& list) {
    if (list.empty()) Throw::InvalidOperationException(ExceptionMessage::InvalidOperation_EmptyList);
    return list.back();
}

// The result is a copy, so it stays good when the map changes; nothing is added for a missing key.
template <class Map, class Key>
auto GetOrOtherwise(const Map& dictionary, const Key& key, typename Map::mapped_type otherwise) {
    const auto found = dictionary.find(key);
    return found == dictionary.end() ? std::move(otherwise) : found->second;
}

template <class List>
void Shuffle(List& list) {
    // Signed before the subtraction, so that an empty list starts at -1 and is left alone. Three
    // elements take two swaps, at 2 and at 1.
    for (auto i = int32_t(list.size()) - 1; i > 0; --i) {
        std::swap(list[size_t(i)], list[size_t(Random::Range(0, i + 1))]);
    }
}

// [a, b, c]
template <class List>
std::string ToString(const List& list) {
    std::string text = "[";
    for (const auto& item : list) text += Format(text.size() > 1 ? ", {0}" : "{0}", item);
    return text + "]";
}

}
