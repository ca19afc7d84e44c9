#include "assets/cache/CacheManager.h"

#include "platform/system/BundleCache.h"
#include "platform/system/Files.h"

namespace Foundation::CacheManager {

using namespace Platform;

bool IsCached(std::string_view name, std::string_view hash) {
    return BundleCache::Has(BundleCache::NameOf(name), hash);
}

Result<> ClearCachedBundles() { return PruneCachedBundles({}); }

Result<> PruneCachedBundles(const std::set<std::pair<std::string, std::string>>& keep) {
    const std::string folder = BundleCache::Folder();
    if (!Files::FolderExists(folder)) return {};
    auto names = Files::List(folder);
    if (!names) return Failure{names.Error()};
    std::string failure;
    const auto note = [&](const Result<>& removed) {
        if (!removed) failure = removed.Error();
    };
    for (const Files::Entry& name : *names) {
        const std::string versions = folder + "/" + name.Name;
        auto hashes = Files::List(versions);
        if (!hashes) continue;
        for (const Files::Entry& hash : *hashes) {
            if (!keep.contains({name.Name, hash.Name})) note(Files::RemoveTree(versions + "/" + hash.Name));
        }
        note(Files::RemoveIfEmpty(versions));
    }
    if (!failure.empty()) return Failure{failure};
    return {};
}

}
