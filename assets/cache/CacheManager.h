#pragma once

#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "platform/core/Result.h"

// Downloaded bundles by name and version. The folder itself is the index: asking it costs two microseconds.
namespace Foundation::CacheManager {

// Only the name counts of a bundle's URL or path.
bool IsCached(std::string_view name, std::string_view hash);

// How many versions of bundles there are. Nothing uses it yet.
Platform::Result<size_t> Count();

// On any thread.
Platform::Result<> ClearCachedBundles();
// Keeps only these, by name and hash.
Platform::Result<> PruneCachedBundles(const std::set<std::pair<std::string, std::string>>& keep);

}
