/*
 * Stores raw files in one flat folder, each named after the last part of its load path. A lookup
 * compares sizes, and loading also checks the checksum; a file that does not match counts as not
 * cached and gives an empty optional, while a failed read gives a Failure. Saving and pruning
 * return nothing and only log their errors.
 */
#include "assets/cache/UnbundledAssetCache.h"

#include <filesystem>

#include "assets/AssetSystem.h"
#include "assets/providers/Fetch.h"
#include "foundation/bytes/Hashing.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"

namespace Foundation::UnbundledAssetCache {

std::string CachePath() { return AssetSystem::PersistentDataPath() + "/Cache"; }

std::string GetCachedAssetFilePath(const ResourceLocation& location) {
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole path is the name. A
    // name that is not plain gives an empty path, which SaveCachedAsset checks for.
    const std::string name = location.LoadPath.substr(location.LoadPath.rfind('/') + 1);
    return Files::IsPlainName(name) ? CachePath() + "/" + name : "";
}

std::string GetCachedAssetFileUrl(const ResourceLocation& location) {
    return "file://" + GetCachedAssetFilePath(location);
}

// Many are asked for in one frame, so a damaged file is known by its size alone.
bool IsCached(const ResourceLocation& location) {
    std::error_code missing;
    const auto size = int64_t(std::filesystem::file_size(GetCachedAssetFilePath(location), missing));
    const int64_t expected = OptionsOf(location).Size;
    // The error has to be checked as well: a missing file has no valid size, and with an expected
    // size of 0 it would pass for cached.
    return !missing && (expected == 0 || size == expected);
}

bool IsWhole(const ResourceLocation& location, std::string_view bytes) {
    const uint32_t crc = OptionsOf(location).Crc;
    // A checksum of 0 means that there is none to compare, so any bytes pass.
    return crc == 0 ||
           crc == CRC32::GetCrc32(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

Result<std::optional<std::string>> LoadCachedAsset(const ResourceLocation& location) {
    if (!IsCached(location)) return std::optional<std::string>();
    auto bytes = Files::ReadAll(GetCachedAssetFilePath(location));
    if (!bytes) return Failure{bytes.Error()};
    return IsWhole(location, *bytes) ? std::optional(std::move(*bytes)) : std::nullopt;
}

void SaveCachedAsset(const ResourceLocation& location, std::string_view bytes) {
    const std::string path = GetCachedAssetFilePath(location);
    const auto written = path.empty() ? Failure{"It has no name"} : Files::WriteAll(path, bytes);
    if (written) return;
    Log::Error(Format("<b>UnbundledAssetCache</b> Error writing {0} (size: {1})", path, bytes.size()) + ": " +
               written.Error());
}

void PruneCache(int maxAge) {
    constexpr int64_t day = 24 * 60 * 60 * 1000;
    auto files = Files::ListAll(CachePath());
    if (!files) return;
    for (const Files::Entry& file : *files) {
        // The division drops part days: with a maxAge of 2, a file 47 hours old counts as 1 day
        // and stays, and at 48 hours it goes.
        if ((Clock::UtcMilliseconds() - file.WrittenAt) / day < maxAge) continue;
        const std::string path = CachePath() + "/" + file.Name;
        if (const auto removed = Files::Remove(path); !removed) {
            Log::Error("<b>UnbundledAssetCache</b> Error removing " + path + " " + removed.Error());
        }
    }
}

}
