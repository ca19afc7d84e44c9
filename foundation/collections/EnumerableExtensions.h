/*
 * Offers small helpers for containers: picking items with a fallback or an error for an empty
 * list, shuffling, writing as text and creating arrays. First, Find and Last refer into the list
 * itself, so their results hold only as long as the list keeps that item in place, while
 * FirstOtherwise, FirstOrDefault and GetOrOtherwise return values of their own.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Throw.h"
#include "platform/core/Format.h"
#include "platform/frame/Random.h"

// What the standard algorithms don't say in a word, as std::ranges::empty and std::ranges::equal do. A list
// may be any container.
namespace Foundation::inline Extensions::EnumerableExtensions {

template <class List>
bool IsNullOrEmpty(const List& list) {
    return list.empty();
}
// A list that is not there counts as empty.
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
auto FirstOtherwise(const List& list, std::ranges::range_value_t<List> fallback) {
    return std::ranges::empty(list) ? std::move(fallback) : *std::ranges::begin(list);
}
template <class List>
auto FirstOrDefault(const List& list) {
    // The braces make a value-initialized item: 0 for a number, null for a pointer.
    return FirstOtherwise(list, {});
}
// The first that passes, or none.
template <class List, class Predicate>
auto* Find(List& list, Predicate predicate) {
    const auto found = std::ranges::find_if(list, predicate);
    return found == std::ranges::end(list) ? nullptr : &*found;
}
template <class List>
auto& Last(List& list) {
    if (list.empty()) Throw::InvalidOperationException(ExceptionMessage::InvalidOperation_EmptyList);
    return list.back();
}

template <class Map, class Key>
auto GetOrOtherwise(const Map& dictionary, const Key& key, typename Map::mapped_type otherwise) {
    // Looked up with find, as operator[] would add a missing key and needs a map that is not
    // const.
    const auto found = dictionary.find(key);
    return found == dictionary.end() ? std::move(otherwise) : found->second;
}

template <class List>
void Shuffle(List& list) {
    // The index is signed, so that an empty list starts at -1 and skips the loop.
    for (auto i = int32_t(list.size()) - 1; i > 0; --i) {
        std::swap(list[size_t(i)], list[size_t(Random::Range(0, i + 1))]);
    }
}

// [a, null, c]
template <class List>
std::string ToString(const List& list) {
    std::string text = "[";
    const char* separator = "";
    for (const auto& item : list) {
        bool isMissing = false;
        // Only what can be dereferenced, such as a pointer or an optional, is tested; a number 0
        // is still written as 0.
        if constexpr (requires { *item; }) isMissing = !item;
        // The first item takes the empty separator and leaves the comma for those after it.
        text += std::exchange(separator, ", ") + (isMissing ? "null" : Format("{0}", item));
    }
    return text + "]";
}

}

namespace Foundation::inline Utils::ArrayUtil {

// With `initialize` each shared pointer among them gets an object of its own.
template <class T>
std::vector<T> Create(int length, bool initialize = false) {
    // Checked before the cast, which would turn -1 into the largest size_t.
    if (length < 0) Throw::ArgumentOutOfRangeException_Negative(ExceptionArgument::length);
    std::vector<T> array(static_cast<size_t>(length));
    // Types without an element_type, such as int, ignore the flag and stay zero; shared pointers
    // stay null unless it is set.
    if constexpr (requires { typename T::element_type; }) {
        if (initialize)
            std::ranges::generate(array, [] { return std::make_shared<typename T::element_type>(); });
    }
    return array;
}

}
