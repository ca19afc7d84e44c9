#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/scene/Asset.h"

namespace Foundation {

using namespace Platform;

// Tells apart the things that operations bring, so that each can be released by itself: by its id, which
// nobody else ever has, or where it lies in memory.
struct ResultKey {
    int32_t Id = 0;
    const void* Thing = nullptr;

    explicit operator bool() const { return Id || Thing; }
    bool operator==(const ResultKey&) const = default;
    struct Hash {
        size_t operator()(const ResultKey& key) const {
            return std::hash<const void*>()(key.Thing) ^ (size_t(uint32_t(key.Id)) * 0x9E3779B97F4A7C15u);
        }
    };
};

template <class T>
ResultKey KeyOf(T* thing) {
    if constexpr (std::derived_from<T, Identified>) {
        return {thing ? thing->InstanceId() : 0, nullptr};
    } else {
        return {0, thing};
    }
}
template <class T>
ResultKey KeyOf(const Asset<T>& asset) {
    return KeyOf(asset.Get());
}
template <class T>
ResultKey KeyOf(const std::shared_ptr<T>& thing) {
    return KeyOf(thing.get());
}
template <class T>
ResultKey KeyOf(const Ref<T>& ref) {
    return {ref.Id(), nullptr};
}
// The very list that an operation has brought: a copy is another.
template <class T>
ResultKey KeyOf(const std::vector<T>& list) {
    return {0, list.data()};
}

template <class T>
concept HasKey = requires(const T& thing) { KeyOf(thing); };

// Numbers and the like have none.
template <class T>
ResultKey KeyOrNone(const T& result) {
    if constexpr (HasKey<T>) {
        return KeyOf(result);
    } else {
        return {};
    }
}

template <class T>
bool IsDestroyed(const Ref<T>& ref) {
    return ref.Id() && !ref;
}
bool IsDestroyed(const auto&) { return false; }

}
