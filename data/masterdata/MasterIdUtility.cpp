/*
 * Converts master ids between their number and their written form, and logs missing rows in that
 * form. StringToMasterId throws on bad text, while TryGetId answers with none, as its input may
 * just as well be words.
 */
#include "data/masterdata/MasterIdUtility.h"

#include <charconv>

#include "platform/core/Error.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Data::MasterIdUtility {

std::string MasterIdToString(int32_t masterId) {
    const auto [a, b, c] = SplitMasterId(masterId);
    return Platform::Format("{0:D2}_{1:D3}_{2:D4}", a, b, c);
}

int32_t StringToMasterId(std::string_view masterId) {
    int32_t groups[3];
    const char* at = masterId.data();
    const char* const end = at + masterId.size();
    for (int i = 0; i < 3; ++i) {
        // The end is tested before the character is read. Group widths are free: 20_1_1 gives
        // 200010001, just as 20_001_0001 does.
        if (i > 0 && (at == end || *at++ != '_')) throw Platform::ArgumentError("wrong masterId format.");
        const auto [next, error] = std::from_chars(at, end, groups[i]);
        if (error != std::errc()) throw Platform::ArgumentError("wrong masterId format.");
        at = next;
    }
    // Text after the third number is refused too.
    if (at != end) throw Platform::ArgumentError("wrong masterId format.");
    return MakeMasterId(groups[0], groups[1], groups[2]);
}

std::optional<int32_t> TryGetId(std::string_view idFormat) {
    constexpr std::string_view pattern = "00_000_0000";
    if (idFormat.size() != pattern.size()) return {};
    int32_t id = 0;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char written = idFormat[i];
        // Nine digits at most get through, so the id stays below 1000000000 and cannot overflow
        // int32_t.
        if (pattern[i] == '_' ? written != '_' : written < '0' || written > '9') return {};
        if (written != '_') id = id * 10 + (written - '0');
    }
    return id;
}

void LogMissing(std::string_view what, int32_t masterId, std::string_view sheet) {
    Platform::Log::Error(Platform::Format("{0}<{1}>が見つかりません。{2}.xlsxを確認してください。", what,
                                          MasterIdToString(masterId), sheet));
}

}
