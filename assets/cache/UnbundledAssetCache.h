#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "assets/catalog/ResourceLocation.h"
#include "platform/core/Result.h"

// Raw files on disk, each under the last part of its load path. What is there and whole is never asked for
// again: a new version comes under a new name.
namespace Foundation::UnbundledAssetCache {

std::string CachePath();

// Empty for a load path whose last part is no name.
std::string GetCachedAssetFilePath(const ResourceLocation& location);
std::string GetCachedAssetFileUrl(const ResourceLocation& location);
bool IsCached(const ResourceLocation& location);

// By the catalog's checksum, where it has one.
bool IsWhole(const ResourceLocation& location, std::string_view bytes);
constexpr const char* ChecksumError = "Checksum error";

// None when there is no file, or a damaged one.
Result<std::optional<std::string>> LoadCachedAsset(const ResourceLocation& location);
// The log tells when it cannot be kept.
void SaveCachedAsset(const ResourceLocation& location, std::string_view bytes);

// Removes what was written so many whole days ago.
void PruneCache(int maxAge);

}
