/*
 * Looks up, counts and removes downloaded bundles on disk, where each bundle name has a folder
 * with one entry per version hash. Nothing is remembered between calls, so each one reads the
 * folders anew. Clearing is pruning with an empty set of versions to keep.
 */
#include "assets/cache/CacheManager.h"

#include "assets/AssetSystem.h"
#include "platform/system/BundleCache.h"
#include "platform/system/Files.h"

namespace Foundation::CacheManager {

using namespace Platform;

bool IsCached(std::string_view name, std::string_view hash) {
    return BundleCache::Has(BundleCache::NameOf(name), hash);
}

Result<size_t> Count() {
    const std::string folder = BundleCache::Folder();
    // Without the folder there is nothing cached, which counts as zero and not as a failure.
    if (!Files::FolderExists(folder)) return 0;
    auto names = Files::List(folder);
    if (!names) return Failure{names.Error()};
    size_t count = 0;
    for (const Files::Entry& name : *names) count += BundleCache::Versions(name.Name).size();
    return count;
}

Result<> ClearCachedBundles() { return PruneCachedBundles({}); }

Result<> PruneCachedBundles(const std::set<std::pair<std::string, std::string>>& keep) {
    const std::string folder = BundleCache::Folder();
    if (!Files::FolderExists(folder)) return {};
    auto names = Files::List(folder);
    if (!names) return Failure{names.Error()};
    std::string failure;
    for (const Files::Entry& name : *names) {
        const std::string versions = folder + "/" + name.Name;
        auto hashes = Files::List(versions);
        if (!hashes) continue;
        for (const Files::Entry& hash : *hashes) {
            const std::string version = versions + "/" + hash.Name;
            // What stays only takes room: the game can start all the same.
            if (!keep.contains({name.Name, hash.Name}) && !Files::RemoveTree(version))
                AssetSystem::LogWarning("CacheContent", "Failed to remove " + version + ".");
        }
        // An error here does not stop the loop: the other names are still pruned, and the caller
        // gets the last error.
        if (const auto removed = Files::RemoveIfEmpty(versions); !removed) failure = removed.Error();
    }
    if (!failure.empty()) return Failure{failure};
    return {};
}

}
