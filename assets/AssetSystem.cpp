/*
 * Looks up keys in the registered locators and hands the locations found to the ResourceManager,
 * which provides assets, instances and scenes. Locators, paths, the offline switch and the running
 * initialization live in one shared State. The remote path or the offline switch must be set
 * before InitializeAsync, which empties the locator list; until locators are added again, keys
 * lead nowhere. An unknown key mostly comes back as a failed handle, not as an exception. Size
 * queries and cache cleaning can run in the background, on lists gathered beforehand on the
 * calling thread.
 */
#include "assets/AssetSystem.h"

#include <algorithm>
#include <set>
#include <string_view>
#include <tuple>

#include "assets/OperationManager.h"
#include "assets/cache/CacheManager.h"
#include "assets/cache/UnbundledAssetCache.h"
#include "assets/catalog/CheckCatalogUpdatesOperation.h"
#include "assets/diagnostics/ResourceManagerDiagnostics.h"
#include "assets/manager/ResourceManager.h"
#include "assets/operations/AssetErrors.h"
#include "assets/operations/BackgroundOperation.h"
#include "assets/providers/AssetBundleProvider.h"
#include "assets/providers/UnbundledAssetProvider.h"
#include "foundation/Logger.h"
#include "foundation/Reset.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/BundleCache.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Preferences.h"

namespace Foundation::AssetSystem {

using OperationManager::CreateCompletedOperation;

namespace {

struct State {
    // The order counts: lookups go from the last entry to the first, so a later locator hides an
    // earlier one with the same key.
    std::vector<ResourceLocatorInfo> locators;
    // Kept so that the next initialization or check can release the one before.
    AsyncOperationHandle<> initialization, check;
    std::string remoteLoadPath;
    std::optional<std::string> settingsPath;  // in place of the usual one
    bool isOffline = false;
};

State& Now() {
    // Created at first use, so it is there for other static objects, and never deleted, so it can
    // still be used while the program shuts down.
    static State& state = *new State;
    return state;
}

ResourceManager& Manager() { return ResourceManager::Get(); }

// A key without value is a mistake of the caller's, one that nobody knows is not.
const std::string& Needed(const std::string& key) {
    if (key.empty()) throw ArgumentNull("key");
    return key;
}

// Packed as a pointer because the error travels inside a handle and is not thrown here.
std::exception_ptr UnknownKey(const std::string& key) {
    return std::make_exception_ptr(InvalidKeyException(key));
}

// Used only to find locations; the loading goes through ProvideSceneAsync, not through Take. It is
// built at the first call, by which time the asset type "Scene" must be registered.
const WantedType& SceneType() {
    static const WantedType type{.Class = typeid(SceneInstance),
                                 .Stored = *AssetType::ByName("Scene")->info,
                                 .Result = typeid(SceneInstancePtr),
                                 .Take = nullptr,
                                 .Key = nullptr};
    return type;
}

LocationPtr LocateFirst(const std::string& key, const WantedType& type) {
    const auto& locators = Now().locators;
    // Tests, then decrements: three locators are visited as 2, 1, 0, and an empty list ends the
    // loop at once without the unsigned index being used.
    for (size_t i = locators.size(); i-- > 0;) {
        if (LocationPtr found = locators[i].Locator->LocateFirst(key, type)) return found;
    }
    return nullptr;
}

// Its content lies in a folder of its name.
ENUM(AssetSystemPlatform, (Unknown, 0), (Windows, 1), (OSX, 2), (Linux, 3), (PS4, 4), (Switch, 5),
     (XboxOne, 6), (WebGL, 7), (iOS, 8), (Android, 9));
std::string PlatformFolder() {
    const auto platform = FromName<AssetSystemPlatform>(Device::PlatformName());
    // A platform name that is not in the list leads to the folder "Unknown".
    return NameOf(platform.value_or(AssetSystemPlatform::Unknown));
}

}

// Starts a new initialization, or returns the finished one if mode and offline setting are the
// same and force is not set. A wrong mode or a missing remote path throws at once, before anything
// of the earlier state is touched.
AsyncOperationHandle<> InitializeAsync(InitializationMode mode, bool force) {
    State& now = Now();
    if (mode == InitializationMode::None) throw ArgumentError("invalid mode: " + NameOf(mode), "mode");
    if (!force && now.initialization.IsCompleted() && IsInitialized(mode)) return now.initialization;
    // Built-in content and offline play do without a remote path; the other cases need it by now,
    // since remote paths are built from it.
    if (mode != InitializationMode::BuiltInOnly && !now.isOffline && now.remoteLoadPath.empty()) {
        throw ArgumentError(Format("Initialize {0} first, initializationFlags={1}", "RemoteLoadPath", mode),
                            "mode");
    }
    if (now.initialization.IsValid()) {
        // Only InitializationOperation is ever stored in this handle, which is what makes the cast
        // valid. The old run is told while the handle still holds it, then the handle is released.
        static_cast<InitializationOperation&>(now.initialization.Operation()).Supersede();
        now.initialization.Release();
    }
    // Clears what the earlier run has registered, so that its locators do not remain beside those
    // of the new one.
    Reset();
    ResourceManagerDiagnostics::Register();
    const std::string settings = now.settingsPath.value_or(RuntimePath() + "/Settings.json");
    now.initialization =
        AsyncOperation::StartAsync(std::make_unique<InitializationOperation>(settings, mode, now.isOffline));
    return now.initialization;
}

bool IsInitialized(InitializationMode mode) {
    const auto& initialization = Now().initialization;
    if (!initialization.IsValid() || !initialization.IsCompleted()) return false;
    const auto& done = static_cast<const InitializationOperation&>(initialization.Operation());
    // The offline setting counts too: after SetOffline changes it, this is false and the next
    // InitializeAsync starts anew even without force.
    return done.Mode() == mode && done.IsOffline() == IsOffline();
}

void InitializePaths() {
    // A stored preference replaces the usual settings file; without one, an earlier choice stays.
    // The remote path likewise falls back to the present one.
    if (auto path = Preferences::GetText(InitializationDataPathKey)) Now().settingsPath = std::move(path);
    Now().remoteLoadPath = Preferences::GetText(RemotePathKey, Now().remoteLoadPath);
}

// Resolvers already handed out by PathResolver keep the path they were made with.
void SetRemoteLoadPath(std::string path) {
    if (path.empty()) throw ArgumentError("invalid value", "value");
    Now().remoteLoadPath = std::move(path);
}
const std::string& RemoteLoadPath() { return Now().remoteLoadPath; }

void SetOffline(bool isOffline) { Now().isOffline = isOffline; }
bool IsOffline() { return Now().isOffline; }

AsyncOperationHandle<bool> CheckForCatalogUpdates() {
    State& now = Now();
    // The latest check is held here and released by the next call, so its result should be read
    // before another check is started.
    if (now.check.IsValid()) now.check.Release();
    const auto check = CheckCatalogUpdatesOperation::Start(now.locators);
    now.check = check;
    return check;
}

void ForceCatalogChange() { CheckCatalogUpdatesOperation::ForceChanged(); }

// An unknown key gives a failed handle of the wanted type. A handle that is loaded is also tracked
// by the manager, which LoadAll leaves to a separate call of Track.
AsyncOperationHandle<> Details::LoadAny(const std::string& key, const WantedType& type) {
    const LocationPtr location = LocateFirst(key, type);
    if (!location) return ResourceManager::CreateFailedOperation(type, UnknownKey(key));
    const auto handle = Manager().ProvideResourceAsync(location, type);
    Manager().TrackHandle(handle);
    return handle;
}

GroupMembers::Handles Details::LoadAll(const std::vector<std::string>& keys, const WantedType& type) {
    GroupMembers::Handles members;
    // Locate drops duplicates, so two keys for the same location give one member. Keys that lead
    // nowhere add nothing, and the list may be empty.
    for (const LocationPtr& location : Locate(keys, type)) {
        members.push_back(Manager().ProvideResourceAsync(location, type));
    }
    return members;
}

void Details::Track(const AsyncOperationHandle<>& handle) { Manager().TrackHandle(handle); }

std::exception_ptr Details::UnknownKeys(const std::vector<std::string>& keys) {
    return std::make_exception_ptr(InvalidKeyException(keys));
}

namespace {

AsyncOperationHandle<Ref<SceneObject>> Instantiate(const std::string& key,
                                                   const InstantiationParameters& parameters, bool track) {
    const LocationPtr location = LocateFirst(key, WantedType::Of<SceneObject>());
    // The handle is already complete: it holds an empty reference along with the error.
    if (!location) return CreateCompletedOperation(Ref<SceneObject>(), UnknownKey(key));
    return Manager().ProvideInstanceAsync(location, parameters, track);
}

}

AsyncOperationHandle<Ref<SceneObject>> InstantiateAsync(const std::string& key, SceneObject* parent,
                                                        bool instantiateInWorldSpace, bool trackHandle) {
    return Instantiate(key, {parent, instantiateInWorldSpace ? Place::KeepWorld : Place::AsAuthored},
                       trackHandle);
}

AsyncOperationHandle<Ref<SceneObject>> InstantiateAsync(const std::string& key, const glm::vec3& position,
                                                        const glm::quat& rotation, SceneObject* parent,
                                                        bool trackHandle) {
    return Instantiate(key, {parent, Place::At(position, rotation)}, trackHandle);
}

// Makes one instance for each distinct location, all with the same parent and placing. The keys go
// along to Join together with the members.
AsyncOperationHandle<std::vector<Ref<SceneObject>>> InstantiateAsync(
    const std::vector<std::string>& keys, SceneObject* parent, bool instantiateInWorldSpace, bool trackHandle,
    Delegate<void(const Ref<SceneObject>&)> callback) {
    const InstantiationParameters parameters{parent,
                                             instantiateInWorldSpace ? Place::KeepWorld : Place::AsAuthored};
    GroupMembers::Handles members;
    for (const LocationPtr& location : Locate(keys, WantedType::Of<SceneObject>())) {
        members.push_back(Manager().ProvideInstanceAsync(location, parameters, trackHandle));
    }
    return Details::Join<Ref<SceneObject>>(std::move(members), keys, callback);
}

SceneHandle LoadSceneAsync(const std::string& key, LoadMode mode, int32_t priority) {
    const LocationPtr location = LocateFirst(key, SceneType());
    if (!location) return CreateCompletedOperation(SceneInstancePtr(), UnknownKey(key));
    return Manager().ProvideSceneAsync(location, mode, priority);
}

SceneListHandle LoadScenesAsync(const std::vector<std::string>& keys, LoadMode mode, int32_t priority,
                                Delegate<void(const SceneInstancePtr&)> callback) {
    GroupMembers::Handles members;
    for (const LocationPtr& location : Locate(keys, SceneType())) {
        members.push_back(Manager().ProvideSceneAsync(location, mode, priority));
        // Only the first scene uses the mode asked for. The others are added to it; with a mode
        // that replaces what is loaded, each would otherwise push out the one before.
        mode = LoadMode::Add;
    }
    return Details::Join<SceneInstancePtr>(std::move(members), keys, callback);
}

SceneHandle UnloadSceneAsync(const SceneInstancePtr& scene, bool autoReleaseHandle) {
    return Manager().ReleaseSceneAsync(scene, autoReleaseHandle);
}
SceneHandle UnloadSceneAsync(const SceneHandle& scene, bool autoReleaseHandle) {
    return Manager().ReleaseSceneAsync(scene, autoReleaseHandle);
}

namespace {

template <class LoadedScene>
SceneListHandle UnloadAll(const std::vector<LoadedScene>& scenes, bool autoReleaseHandle) {
    GroupMembers::Handles members;
    // The members must not release themselves, because the group still needs their results. If
    // wanted, the group's handle is released once all are done.
    for (const LoadedScene& scene : scenes) members.push_back(Manager().ReleaseSceneAsync(scene, false));
    const auto all =
        AsyncOperation::StartAsync(std::make_unique<GroupOperationOf<SceneInstancePtr>>(std::move(members)));
    // With automatic release the handle should not be kept for use after completion.
    if (autoReleaseHandle) all.Completed([](AsyncOperationHandle<> done) { done.Release(); });
    return all.Convert<std::vector<SceneInstancePtr>>();
}

}

SceneListHandle UnloadScenesAsync(const std::vector<SceneInstancePtr>& scenes, bool autoReleaseHandle) {
    return UnloadAll(scenes, autoReleaseHandle);
}
SceneListHandle UnloadScenesAsync(const std::vector<SceneHandle>& scenes, bool autoReleaseHandle) {
    return UnloadAll(scenes, autoReleaseHandle);
}

// A null key is answered with false without asking the manager.
bool Details::ReleaseKnown(const ResultKey& thing) { return thing && Manager().Release(thing); }

void Details::WarnOfUnknown(const ResultKey& thing, const std::type_info& type) {
    // Tells the two ways a release can fail apart: an object the manager doesn't know, and no
    // object at all.
    ResourceManager::LogWarning(thing ? Format("Unknown object {0}", ShortTypeName(type))
                                      : "Trying to release a null object");
}

bool ReleaseInstance(const Ref<SceneObject>& instance) { return ReleaseAsset(instance); }

void ReleaseAllAssets() { Manager().ReleaseAllResources(); }

AsyncOperationHandle<int64_t> GetDownloadSizeAsync(const std::string& key) {
    // An empty key throws here, while an unknown one gives a failed handle with -1.
    const LocationList locations = Locate(Needed(key));
    if (locations.empty()) return CreateCompletedOperation(int64_t(-1), UnknownKey(key));
    // The list of files is worked out now, on the calling thread, because it depends on the shared
    // locators. Only the sizing runs in the background.
    return BackgroundOperation<int64_t>::Start(
        "DownloadSize", [files = FilesNeededBy(locations)] { return DownloadSizeOf(files); });
}

// Does the same work on the calling thread, so it blocks until the size is known. An unknown key
// gives -1 and no error.
int64_t GetDownloadSize(const std::string& key) {
    const LocationList locations = Locate(Needed(key));
    return locations.empty() ? -1 : DownloadSizeOf(FilesNeededBy(locations));
}

AsyncOperationHandle<> DownloadResourcesAsync(const std::string& key, int32_t concurrencyLevel,
                                              DownloadProgressCallback progressCallback) {
    const LocationList locations = Locate(Needed(key));
    // The false is only a filler for the result; the error is what tells the caller.
    if (locations.empty()) return CreateCompletedOperation(false, UnknownKey(key));
    return AsyncOperation::StartAsync(std::make_unique<RemoteResourcesOperation>(
        concurrencyLevel, FilesNeededBy(locations), std::move(progressCallback)));
}

namespace {

// Turns a failed Result into an exception, the way for background work to report failure. The true
// is there because the operation needs some value.
bool Worked(const Result<>& result) {
    if (!result) throw Error(result.Error());
    return true;
}

}

AsyncOperationHandle<> ClearCachedBundles() {
    return BackgroundOperation<bool>::Start("ClearCachedBundles",
                                            [] { return Worked(CacheManager::ClearCachedBundles()); });
}

AsyncOperationHandle<> PruneCachedBundles() {
    LocationList bundles;
    // Collects the bundles of all locators before the background work starts, as the list may
    // change meanwhile. With no locators the set to keep stays empty, so the catalogs should be
    // loaded first.
    for (const ResourceLocatorInfo& info : Now().locators) {
        std::ranges::move(info.Locator->Locate(WantedType::Of<AssetBundleResource>()),
                          std::back_inserter(bundles));
    }
    return BackgroundOperation<bool>::Start("PruneCachedBundles", [bundles] {
        std::set<std::pair<std::string, std::string>> keep;
        for (const LocationPtr& bundle : bundles) {
            // A bundle without options or without a usable hash is not entered in the set to keep.
            const auto hash = bundle->Options() ? BundleCache::HashOf(bundle->Options()->Hash) : std::nullopt;
            if (hash) keep.emplace(BundleCache::NameOf(bundle->LoadPath), *hash);
        }
        return Worked(CacheManager::PruneCachedBundles(keep));
    });
}

// An unknown key gives an empty text and no error; GetCachedAssetUrl does likewise.
std::string GetCachedAssetPath(const std::string& key) {
    const LocationPtr file = LocateFirst(key, WantedType::Of<UnbundledAssetResource>());
    return file ? UnbundledAssetCache::GetCachedAssetFilePath(*file) : "";
}
std::string GetCachedAssetUrl(const std::string& key) {
    const LocationPtr file = LocateFirst(key, WantedType::Of<UnbundledAssetResource>());
    return file ? UnbundledAssetCache::GetCachedAssetFileUrl(*file) : "";
}

void SetExceptionHandler(AsyncOperation::ExceptionHandler handler) {
    AsyncOperation::SetExceptionHandler(std::move(handler));
}
void SetInstanceProvider(std::shared_ptr<InstanceProvider> provider) {
    Manager().SetInstanceProvider(std::move(provider));
}

LocationList Locate(const std::string& key, const WantedType& type) {
    const auto& locators = Now().locators;
    for (size_t i = locators.size(); i-- > 0;) {
        // The first locator with any match settles it; results are not merged. If the last one
        // knows one place for the key and an earlier one three, only the one is returned.
        if (LocationList found = locators[i].Locator->Locate(key, type); !found.empty()) return found;
    }
    return {};
}

LocationList Locate(const std::vector<std::string>& keys, const WantedType& type) {
    LocationList all;
    // Two keys may lead to one place, also in two catalogs.
    std::set<std::tuple<std::string_view, const AssetType*, std::string_view>> known;
    for (const std::string& key : keys) {
        for (LocationPtr& location : Locate(key, type)) {
            // Path, type and provider together make a location, so the same path under another
            // type counts as a second one. The set holds views into the location's own texts; they
            // stay valid when its pointer moves into the list, which keeps the object alive. The
            // order of the keys is kept.
            if (known.emplace(location->LoadPath, location->ResourceType, location->ProviderName).second)
                all.push_back(std::move(location));
        }
    }
    return all;
}

void AddLocator(ResourceLocatorInfo locator) { Now().locators.push_back(std::move(locator)); }

void RemoveLocator(const std::shared_ptr<const ResourceLocator>& locator) {
    // Compares the pointers, not the contents, so the caller must pass the very locator that was
    // added.
    std::erase_if(Now().locators, [&](const ResourceLocatorInfo& info) { return info.Locator == locator; });
}

// Paths, the offline switch and the handles in State stay as they are.
void Reset() {
    Manager().ClearProviders();
    Now().locators.clear();
}

std::string ResolvePath(const std::string& path) { return PathResolver()(path); }

// The returned function holds copies of the folders, so it needs no shared state when it runs, and
// later changes of path or offline setting don't reach it.
std::function<std::string(const std::string&)> PathResolver() {
    const std::string remote = IsOffline() ? "" : Now().remoteLoadPath + '/' + PlatformFolder();
    return [remote, local = RuntimePath(), persistent = PersistentDataPath()](const std::string& path) {
        const bool leadsOut = (path + '/').find("/../") != path.npos;
        // The second slash of the scheme remains.
        const auto below = [&](const std::string& folder) {
            return folder + path.substr(path.find("//") + 1);
        };
        if (path.starts_with("remote://") && !remote.empty()) return below(remote);
        if (path.starts_with("local://") && !leadsOut) return below(local);
        if (path.starts_with("persistent://") && !leadsOut) return below(persistent);
        // Paths with another scheme or none pass through, and so do remote ones while offline,
        // when the remote folder is empty.
        return path;
    };
}

std::string PersistentDataPath() { return Folders::Cache() + "/AA"; }
std::string RuntimePath() { return Folders::Content() + '/' + PlatformFolder(); }

void Log(std::string_view message) { Logger::Get("AssetSystem").Log(message); }
// The source goes in front in brackets: source "Cache" and message "full" give "[Cache] full". The
// warning and error forms do the same.
void Log(std::string_view source, std::string_view message) { Log(Format("[{0}] {1}", source, message)); }
void LogWarning(std::string_view message) { Logger::Get("AssetSystem").LogWarning(message); }
void LogWarning(std::string_view source, std::string_view message) {
    LogWarning(Format("[{0}] {1}", source, message));
}
void LogError(std::string_view message) { Logger::Get("AssetSystem").LogError(message); }
void LogError(std::string_view source, std::string_view message) {
    LogError(Format("[{0}] {1}", source, message));
}

void ResetForTests() {
    ResourceManager::ResetForTests();
    // Assigns to the existing object and does not replace it, so references obtained from Now stay
    // valid.
    Now() = {};
}

namespace {

// Its construction at program start registers the function above.
const OnReset s_reset(&ResetForTests);

}

}
