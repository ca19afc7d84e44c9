#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A master id is a number of three groups: 200010001 is 20_001_0001. Logs and asset names write it so.
namespace Data::MasterIdUtility {

struct Groups {
    int32_t A = 0;
    int32_t B = 0;  // up to 999
    int32_t C = 0;  // up to 9999
};

constexpr int32_t MakeMasterId(int64_t a, int64_t b, int64_t c) {
    return int32_t(a * 10'000'000 + b * 10'000 + c);
}
constexpr Groups SplitMasterId(int32_t masterId) {
    return {masterId / 10'000'000, masterId % 10'000'000 / 10'000, masterId % 10'000};
}

std::string MasterIdToString(int32_t masterId);
// Throws when the text does not consist of three numbers. Nothing uses it yet.
int32_t StringToMasterId(std::string_view masterId);
// What authors write in place of words: the id of a text as "10_002_0003", with all its zeros. None for
// words.
std::optional<int32_t> TryGetId(std::string_view idFormat);

// That a master sheet lacks a row: LogMissing("エリアデータ", areaId, "Area").
void LogMissing(std::string_view what, int32_t masterId, std::string_view sheet);

}
