#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Error.h"
#include "platform/core/Fields.h"

// How records travel over HTTP: a map from the fields' names, in snake_case, to their values, in any order.
namespace Types {

struct MessagePackError : ::Platform::Error {
    using Error::Error;
};

// Reads value by value, so that records need no tree in between. What is of another kind than asked for, or
// cut short, throws.
class MessagePackReader {
  public:
    explicit MessagePackReader(std::string_view bytes);

    // Takes a nil, if that is next.
    bool TakeNil();
    bool Bool();
    int64_t Int();
    double Real();
    std::string_view Text();
    // The number of elements, or of pairs of key and value, that follow.
    uint32_t List();
    uint32_t Map();
    // A value with everything in it.
    void Skip();

  private:
    struct Head;
    Head TakeHead();
    uint64_t TakeNumber(size_t size);
    const uint8_t* Take(uint64_t size);

    const uint8_t* _at;
    const uint8_t* _end;
};

class MessagePackWriter {
  public:
    void Nil();
    void Bool(bool value);
    void Int(int64_t value);
    void Real(float value);
    void Text(std::string_view value);
    void List(size_t count);
    void Map(size_t count);

    std::string Take() { return std::move(_bytes); }

  private:
    std::string _bytes;
};

// master_quest_id for MasterQuestId.
std::string KeyOf(std::string_view name);

// The keys of a record's fields, in their order.
template <class T>
const std::vector<std::string>& KeysOf() {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> names;
        const T record{};
        ::Platform::EachField(record, [&](const char* name, const auto&) { names.push_back(KeyOf(name)); });
        return names;
    }();
    return keys;
}

// A nil leaves the value as it was, except that what is optional is then absent.
template <class T>
void Unpack(MessagePackReader& from, T& to) {
    if (from.TakeNil()) return;
    if constexpr (::Platform::HasFields<T>) {
        uint32_t left = from.Map();
        std::string_view key = left ? from.Text() : "";
        const auto next = [&] {
            if (--left) key = from.Text();
        };
        // Servers keep to the order of the fields, so that one walk over them is mostly enough.
        while (left) {
            bool found = false;
            const std::string* expected = KeysOf<T>().data();
            ::Platform::EachField(to, [&](const char*, auto& field) {
                if (*expected++ != key || !left) return;
                Unpack(from, field);
                next();
                found = true;
            });
            if (found) continue;
            from.Skip();
            next();
        }
    } else if constexpr (::Platform::Enumeration<T>) {
        const int64_t number = from.Int();
        to = T(number);
        if (int64_t(to) != number || !::Platform::IsKnown(to)) to = T(0);
    } else if constexpr (std::is_same_v<T, bool>) {
        to = from.Bool();
    } else if constexpr (std::is_floating_point_v<T>) {
        to = T(from.Real());
    } else if constexpr (std::is_same_v<T, std::string>) {
        to = from.Text();
    } else {
        static_assert(std::is_same_v<T, int64_t>);
        to = from.Int();
    }
}

template <class T>
void Unpack(MessagePackReader& from, std::optional<T>& to) {
    to.reset();
    if (!from.TakeNil()) Unpack(from, to.emplace());
}

template <class T>
void Unpack(MessagePackReader& from, std::shared_ptr<T>& to) {
    to.reset();
    if (!from.TakeNil()) Unpack(from, *(to = std::make_shared<T>()));
}

template <class T>
void Unpack(MessagePackReader& from, std::vector<T>& to) {
    if (from.TakeNil()) return;
    uint32_t count = from.List();
    to.clear();
    // Beyond some room at the start, only what has come takes memory.
    to.reserve(std::min(count, 1024u));
    while (count-- > 0) {
        // An absent record is left out: one of zeros would pass for real.
        if (::Platform::HasFields<T> && from.TakeNil()) continue;
        Unpack(from, to.emplace_back());
    }
}

template <class T>
void Pack(MessagePackWriter& to, const T& value) {
    if constexpr (::Platform::HasFields<T>) {
        const std::string* key = KeysOf<T>().data();
        to.Map(KeysOf<T>().size());
        ::Platform::EachField(value, [&](const char*, const auto& field) {
            to.Text(*key++);
            Pack(to, field);
        });
    } else if constexpr (::Platform::Enumeration<T>) {
        to.Int(::Platform::IsKnown(value) ? int64_t(value) : 0);
    } else if constexpr (std::is_same_v<T, bool>) {
        to.Bool(value);
    } else if constexpr (std::is_same_v<T, float>) {
        to.Real(value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        to.Text(value);
    } else {
        static_assert(std::is_same_v<T, int64_t>);
        to.Int(value);
    }
}

template <class T>
void Pack(MessagePackWriter& to, const std::optional<T>& value) {
    if (value) {
        Pack(to, *value);
    } else {
        to.Nil();
    }
}

template <class T>
void Pack(MessagePackWriter& to, const std::shared_ptr<T>& value) {
    if (value) {
        Pack(to, *value);
    } else {
        to.Nil();
    }
}

template <class T>
void Pack(MessagePackWriter& to, const std::vector<T>& list) {
    to.List(list.size());
    for (const T& element : list) Pack(to, element);
}

}
