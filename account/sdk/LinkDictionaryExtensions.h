#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/Json.h"

// Members of a JSON object whose form no record describes. One of another kind than asked for throws; a null
// is there, and is 0, false or empty. Nothing uses it yet.
namespace QuelorLink::LinkDictionaryExtensions {

using Platform::JsonValue;

std::optional<JsonValue> TryGetList(JsonValue map, std::string_view key);
std::optional<JsonValue> TryGetDictionary(JsonValue map, std::string_view key);
std::optional<std::string> TryGetString(JsonValue map, std::string_view key);
// Wraps around at 32 bits.
std::optional<int32_t> TryGetInt(JsonValue map, std::string_view key);
std::optional<bool> TryGetBool(JsonValue map, std::string_view key);

inline JsonValue GetListOrDefault(JsonValue map, std::string_view key, JsonValue otherwise) {
    return TryGetList(map, key).value_or(otherwise);
}
inline JsonValue GetDictionaryOrDefault(JsonValue map, std::string_view key, JsonValue otherwise) {
    return TryGetDictionary(map, key).value_or(otherwise);
}
inline std::string GetStringOrDefault(JsonValue map, std::string_view key, const std::string& otherwise) {
    return TryGetString(map, key).value_or(otherwise);
}
inline int32_t GetIntOrDefault(JsonValue map, std::string_view key, int32_t otherwise) {
    return TryGetInt(map, key).value_or(otherwise);
}
inline bool GetBoolOrDefault(JsonValue map, std::string_view key, bool otherwise) {
    return TryGetBool(map, key).value_or(otherwise);
}

}
