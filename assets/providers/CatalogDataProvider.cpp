/*
 * Finds a usable content catalog in an ordered list of places. ProvideAsync fills the list by
 * comparing the two hashes that the request depends on. Load gets the text of one place,
 * ReadCatalog parses it on a worker, and Take either succeeds with it or goes on to the next
 * place. One Search is shared by these steps and carries the request until it has ended.
 */
#include "assets/providers/CatalogDataProvider.h"

#include "assets/AssetSystem.h"
#include "assets/catalog/ResourceCatalogData.h"
#include "assets/catalog/ResourceLocatorInfo.h"
#include "assets/manager/ResourceManager.h"
#include "assets/providers/Fetch.h"
#include "platform/frame/Workers.h"
#include "platform/system/Files.h"

namespace Foundation {

namespace {

constexpr const char* Source = "CatalogDataProvider";

// On any thread.
Result<std::shared_ptr<ResourceLocatorInfo>> ReadCatalog(const std::string& address, std::string_view text,
                                                         const ResourceCatalogData::ResolvePath& resolve) {
    ResourceCatalogData data;
    if (!FromJson(text, data)) return Failure{address + " is no catalog"};
    // What CreateLocator throws becomes a Failure, because a worker runs this and Take needs a
    // Failure to go on to the next place.
    try {
        const auto info = std::make_shared<ResourceLocatorInfo>();
        info->Locator = data.CreateLocator(resolve);
        return info;
    } catch (...) {
        return Failure{address + ": " + Describe(std::current_exception())};
    }
}
const RegisterAsset<ResourceLocatorInfo> s_catalog("ResourceCatalogData",
                                                   [](const std::string& address, std::string_view text,
                                                      AssetFinder&) -> Result<std::shared_ptr<void>> {
                                                       auto read = ReadCatalog(address, text,
                                                                               AssetSystem::PathResolver());
                                                       if (!read) return Failure{read.Error()};
                                                       return std::shared_ptr<void>(std::move(*read));
                                                   });

// The places where a catalog may be, and what is known of each.
struct Place {
    std::string path;
    // Empty for the location's own path, of which no hash is known.
    std::string hash;
    bool isNew = false;  // becomes the copy
};

struct Search {
    RequestHandle request;
    LocationPtr hashLocation;
    std::string copy, copyOfHash;  // where they are kept
    std::vector<Place> places;
};

bool Keep(const std::string& path, std::string_view text) {
    // A catalog says where, but it has no say over other folders than ours.
    const bool isOurs = path.starts_with(AssetSystem::PersistentDataPath() + "/");
    const auto written = isOurs ? Files::WriteAll(path, text) : Failure{"it lies outside the cache"};
    if (!written) AssetSystem::LogWarning(Source, "Failed to write file " + path + ": " + written.Error());
    return bool(written);
}

void Load(std::shared_ptr<Search> search, size_t index);

void Take(const std::shared_ptr<Search>& search, size_t index, const std::string& text,
          Result<std::shared_ptr<ResourceLocatorInfo>> read) {
    if (!read) {
        AssetSystem::LogWarning(Source, read.Error());
        return Load(search, index + 1);
    }
    const Place& place = search->places[index];
    const std::shared_ptr<ResourceLocatorInfo> info = *read;
    info->CatalogHash = place.hash;
    info->CatalogHashLocation = search->hashLocation;
    // The hash last: without it the copy does not count.
    if (place.isNew && Keep(search->copy, text)) Keep(search->copyOfHash, place.hash);
    // Reached even if the copy could not be written, which is only logged: the catalog at hand is
    // good without it.
    search->request.Succeed(ResourceOf(info, place.path));
}

void Load(std::shared_ptr<Search> search, size_t index) {
    // No reason is given, since Take has logged one for each place that failed.
    if (index == search->places.size()) return search->request.Fail();
    const auto location = std::make_shared<ResourceLocation>();
    location->LoadPath = search->places[index].path;
    location->ProviderName = "TextDataProvider";
    const auto load = ResourceManager::Get().ProvideResourceAsync<std::string>(location, false);
    load.CompletedT([search, index](AsyncOperationHandle<Asset<std::string>> done) {
        // A text that did not arrive is replaced by an empty one, so that a failed load takes the
        // same way through ReadCatalog and Take. The shared pointer keeps the text for the worker
        // after the load is released.
        const auto text = done.Result() ? done.Result().Shared() : std::make_shared<std::string>();
        done.Release();
        // A full game's catalog takes longer than a frame.
        Workers::Run(
            [text, path = search->places[index].path, resolve = AssetSystem::PathResolver()] {
                // The worker has its own copies of the path and the resolver and does not touch
                // the Search.
                return ReadCatalog(path, *text, resolve);
            },
            [search, index, text](auto read) { Take(search, index, *text, std::move(read.Value())); });
    });
}

}

const WantedType& CatalogDataProvider::DefaultType() const { return WantedType::Of<ResourceLocatorInfo>(); }

void CatalogDataProvider::ProvideAsync(RequestHandle request) {
    const LocationPtr location = request.Location();
    const auto search = std::make_shared<Search>(Search{request, nullptr, {}, {}, {}});
    const auto* const paths = location->DataAs<std::vector<std::string>>();
    const std::vector<AnyAsset> hashes = request.GetDependencies();
    // The paths are, in order, the copy, the server's catalog and the copy's hash file; the hashes
    // are the copy's and then the server's. If any of these is lacking, or when offline, the
    // location's own path is the only place, and nothing is written to the cache.
    if (_isOffline || !paths || paths->size() < 3 || hashes.size() < 2) {
        search->places = {{location->LoadPath, {}}};
        return Load(search, 0);
    }
    const auto textOf = [](const AnyAsset& hash) {
        const auto text = hash.As<std::string>();
        return text ? *text : std::string();
    };
    const std::string copied = textOf(hashes[0]), remote = textOf(hashes[1]);
    // The second dependency is where the server's hash came from, in the same order as the hashes.
    search->hashLocation = DependenciesOf(location)[1];
    search->copy = AssetSystem::ResolvePath((*paths)[0]);
    search->copyOfHash = AssetSystem::ResolvePath((*paths)[2]);

    // Hashes "a1" and "a1" give the copy first and the server's catalog after it, in case the copy
    // cannot be read. "a1" and "b2" give the server's catalog alone. With no server hash, the copy
    // comes first if it has a hash, and then the location's own path.
    if (!copied.empty() && (remote.empty() || remote == copied)) search->places = {{search->copy, copied}};
    if (remote.empty()) {
        search->places.push_back({location->LoadPath, {}});
    } else {
        search->places.push_back({AssetSystem::ResolvePath((*paths)[1]), remote, true});
    }
    Load(search, 0);
}

}
