#include "assets/cache/UnbundledAssetCache.h"

#include "assets/AssetSystem.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"

namespace Foundation::UnbundledAssetCache {

std::string CachePath() { return AssetSystem::PersistentDataPath() + "/Cache"; }

std::string GetCachedAssetFilePath(const ResourceLocation& location) {
    const std::string name = location.LoadPath.substr(location.LoadPath.rfind('/') + 1);
    return Files::IsPlainName(name) ? CachePath() + "/" + name : "";
}

std::string GetCachedAssetFileUrl(const ResourceLocation& location) {
    return "file://" + GetCachedAssetFilePath(location);
}

bool IsCached(const ResourceLocation& location) { return Files::Exists(GetCachedAssetFilePath(location)); }

Result<std::optional<std::string>> LoadCachedAsset(const ResourceLocation& location) {
    if (!IsCached(location)) return std::optional<std::string>();
    auto bytes = Files::ReadAll(GetCachedAssetFilePath(location));
    if (!bytes) return Failure{bytes.Error()};
    return std::optional(std::move(*bytes));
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
        if ((Clock::UtcMilliseconds() - file.WrittenAt) / day < maxAge) continue;
        const std::string path = CachePath() + "/" + file.Name;
        if (const auto removed = Files::Remove(path); !removed) {
            Log::Error("<b>UnbundledAssetCache</b> Error removing " + path + " " + removed.Error());
        }
    }
}

}
