/*
 * Reads members of a JSON object by name and keeps three cases apart: an absent member gives
 * nullopt, a null gives the type's empty value, and one of another kind throws. The readers differ
 * only in the test that they hand to Member.
 */
#include "account/sdk/LinkDictionaryExtensions.h"

#include <algorithm>

#include "platform/core/Error.h"

namespace QuelorLink::LinkDictionaryExtensions {

namespace {

template <class Fits>
std::optional<JsonValue> Member(JsonValue map, std::string_view key, const Fits& fits) {
    // The names are searched because the member alone doesn't tell a null from an absent one.
    if (std::ranges::count(map.Names(), key) == 0) return std::nullopt;
    const JsonValue member = map.Member(key);
    if (!member.IsMissing() && !fits(member))
        throw Platform::InvalidOperation("This member is of another kind: " + std::string(key));
    return member;
}

template <class T>
std::optional<T> Plain(JsonValue map, std::string_view key) {
    T plain{};
    // The test does the reading too: Get fills plain. For a null it isn't run, and plain stays 0,
    // false or empty.
    if (!Member(map, key, [&](JsonValue member) { return member.Get(plain); })) return std::nullopt;
    return plain;
}

}

std::optional<JsonValue> TryGetList(JsonValue map, std::string_view key) {
    return Member(map, key, [](JsonValue member) { return member.IsList(); });
}

std::optional<JsonValue> TryGetDictionary(JsonValue map, std::string_view key) {
    return Member(map, key, [](JsonValue member) { return member.IsObject(); });
}

std::optional<std::string> TryGetString(JsonValue map, std::string_view key) {
    return Plain<std::string>(map, key);
}

std::optional<int32_t> TryGetInt(JsonValue map, std::string_view key) {
    const auto number = Plain<int64_t>(map, key);
    // 4294967297 comes out as 1, and 2147483648 as -2147483648.
    return number ? std::optional(int32_t(*number)) : std::nullopt;
}

std::optional<bool> TryGetBool(JsonValue map, std::string_view key) { return Plain<bool>(map, key); }

}
