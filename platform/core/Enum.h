#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Each.h"

// ENUM(Rarity, (Common, 0), (Silver, 10)); is an enumeration over int32_t that knows its members.
// It stands in a namespace or in a class. Numbers that are no member survive a cast.
#define ENUM(Name, ...)                                                                       \
    struct Name##_ {                                                                          \
        enum class Name : int32_t { EACH(ENUM_VALUE, __VA_ARGS__) };                          \
        static constexpr ::Platform::EnumMember Members[] = {EACH(ENUM_MEMBER, __VA_ARGS__)}; \
        [[maybe_unused]] friend constexpr ::Platform::EnumMembers MembersOf(Name) {           \
            return {Members, sizeof Members / sizeof *Members};                               \
        }                                                                                     \
    };                                                                                        \
    using Name = Name##_::Name

#define ENUM_VALUE(member) ENUM_VALUE_OF member
#define ENUM_VALUE_OF(name, value) name = value,
#define ENUM_MEMBER(member) ENUM_MEMBER_OF member
#define ENUM_MEMBER_OF(name, value) {#name, value},

namespace Platform {

struct EnumMember {
    const char* Name;
    int32_t Value;
};

// In the order in which they are declared.
struct EnumMembers {
    const EnumMember* First;
    size_t Count;

    constexpr const EnumMember* begin() const { return First; }
    constexpr const EnumMember* end() const { return First + Count; }
};

const EnumMember* FindMember(EnumMembers members, int32_t value);
const EnumMember* FindMember(EnumMembers members, std::string_view name);

template <class E>
concept Enumeration = requires(E value) { MembersOf(value); };

template <Enumeration E>
constexpr int Count() {
    return int(MembersOf(E()).Count);
}

template <Enumeration E>
constexpr auto Values() {
    std::array<E, Count<E>()> values{};
    for (size_t i = 0; i < values.size(); ++i) values[i] = E(MembersOf(E()).First[i].Value);
    return values;
}

template <Enumeration E>
bool IsKnown(E value) {
    return FindMember(MembersOf(value), int32_t(value));
}

// Of two names for one value the first; of an unknown number that number.
template <Enumeration E>
std::string NameOf(E value) {
    const EnumMember* member = FindMember(MembersOf(value), int32_t(value));
    return member ? member->Name : std::to_string(int32_t(value));
}

template <Enumeration E>
std::optional<E> FromName(std::string_view name) {
    const EnumMember* member = FindMember(MembersOf(E()), name);
    return member ? std::optional(E(member->Value)) : std::nullopt;
}

}
