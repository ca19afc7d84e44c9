#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "assets/cache/RemoteResourcesOperation.h"
#include "assets/catalog/InitializationOperation.h"
#include "assets/manager/InstanceProvider.h"
#include "assets/manager/SceneInstance.h"
#include "assets/operations/AsyncOperationHandle.h"
#include "assets/operations/GroupOperation.h"

// All content by its key. Every call gives a handle at once and never throws for what cannot be had: an
// unknown key or a lost connection gives an operation that fails. Who got the handle releases it, once.
namespace Foundation::AssetSystem {

// What is fetched at every start, before anything else; and all that may come later.
inline constexpr const char* UpdateableResourcesKey = "1a330386-2ce6-41fc-8c6f-1b7589fc285f";
inline constexpr const char* RemoteResourcesKey = "470627eb-a1dd-426a-9c8f-96aebadbfc39";

// Start.

// Loads the catalogs, unless they are loaded already and nothing is forced. The handle stays the asset
// system's.
AsyncOperationHandle<> InitializeAsync(InitializationMode mode = InitializationMode::Default,
                                       bool force = false);
// True also after a start that has failed.
bool IsInitialized(InitializationMode mode = InitializationMode::Default);

// For developers: the settings document and the content server become those that the preferences name, if
// any.
inline constexpr const char* InitializationDataPathKey = "Foundation.AssetSystem.InitializationDataPath";
inline constexpr const char* RemotePathKey = "Foundation.AssetSystem.RemotePath";
void InitializePaths();
// Content always comes from bundles, never straight from its sources.
constexpr bool IsFastMode() { return false; }

// Where the content server has its files. Needed before the catalogs of the server can be loaded.
void SetRemoteLoadPath(std::string path);
const std::string& RemoteLoadPath();
void SetOffline(bool isOffline);
bool IsOffline();

AsyncOperationHandle<bool> CheckForCatalogUpdates();
void ForceCatalogChange();

// Loading.

template <class T>
AsyncOperationHandle<Asset<T>> LoadAssetAsync(const std::string& key);
// All that the keys name, each once. The callback gets them one by one. They are released together: by the
// handle, or by its list.
template <class T>
AsyncOperationHandle<std::vector<Asset<T>>> LoadAssetsAsync(const std::vector<std::string>& keys,
                                                            Delegate<void(const Asset<T>&)> callback = {});

// A tracked instance can be released by itself.
AsyncOperationHandle<Ref<SceneObject>> InstantiateAsync(const std::string& key, SceneObject* parent = nullptr,
                                                        bool instantiateInWorldSpace = false,
                                                        bool trackHandle = true);
AsyncOperationHandle<Ref<SceneObject>> InstantiateAsync(const std::string& key, const glm::vec3& position,
                                                        const glm::quat& rotation,
                                                        SceneObject* parent = nullptr,
                                                        bool trackHandle = true);
AsyncOperationHandle<std::vector<Ref<SceneObject>>> InstantiateAsync(
    const std::vector<std::string>& keys, SceneObject* parent = nullptr, bool instantiateInWorldSpace = false,
    bool trackHandle = true, Delegate<void(const Ref<SceneObject>&)> callback = {});

// The handle of a scene is released when the scene is unloaded.
using SceneHandle = AsyncOperationHandle<SceneInstancePtr>;
using SceneListHandle = AsyncOperationHandle<std::vector<SceneInstancePtr>>;
SceneHandle LoadSceneAsync(const std::string& key, LoadMode mode = LoadMode::Single, int32_t priority = 100);
// The first in this mode, the others beside it.
SceneListHandle LoadScenesAsync(const std::vector<std::string>& keys, LoadMode mode = LoadMode::Single,
                                int32_t priority = 100,
                                Delegate<void(const SceneInstancePtr&)> callback = {});
SceneHandle UnloadSceneAsync(const SceneInstancePtr& scene, bool autoReleaseHandle = true);
SceneHandle UnloadSceneAsync(const SceneHandle& scene, bool autoReleaseHandle = true);
SceneListHandle UnloadScenesAsync(const std::vector<SceneInstancePtr>& scenes, bool autoReleaseHandle = true);
SceneListHandle UnloadScenesAsync(const std::vector<SceneHandle>& scenes, bool autoReleaseHandle = true);

// Release.

// By handle, or by what it brought: an Asset, a Ref, a shared pointer. False for what is unknown.
template <class Thing>
bool Release(const Thing& thing);
// Release, with a warning for what is unknown.
template <class Thing>
bool ReleaseAsset(const Thing& thing);
bool ReleaseInstance(const Ref<SceneObject>& instance);
// Everything, whoever else holds it.
void ReleaseAllAssets();

// Downloads.

// What is missing of all that the key depends on.
AsyncOperationHandle<int64_t> GetDownloadSizeAsync(const std::string& key);
// -1 for an unknown key. Nothing uses it yet.
int64_t GetDownloadSize(const std::string& key);
AsyncOperationHandle<> DownloadResourcesAsync(const std::string& key, int32_t concurrencyLevel = 1,
                                              DownloadProgressCallback progressCallback = {});
AsyncOperationHandle<> ClearCachedBundles();
// Removes the versions of bundles that no catalog names.
AsyncOperationHandle<> PruneCachedBundles();

// Where the raw file of a key lies once it has been fetched. Empty for an unknown key.
std::string GetCachedAssetPath(const std::string& key);
std::string GetCachedAssetUrl(const std::string& key);

// What the system itself needs.

// Failures go to the handler instead of the log.
void SetExceptionHandler(AsyncOperation::ExceptionHandler handler);
void SetInstanceProvider(std::shared_ptr<InstanceProvider> provider);

// All locations of a key, from the catalog added last that knows it.
LocationList Locate(const std::string& key, const WantedType& type = WantedType::Of<AnyAsset>());
// Each location once; what is unknown is left out.
LocationList Locate(const std::vector<std::string>& keys, const WantedType& type);
void AddLocator(ResourceLocatorInfo locator);
void RemoveLocator(const std::shared_ptr<const ResourceLocator>& locator);
// Forgets catalogs and providers.
void Reset();

// remote://, local:// and persistent:// as what they stand for. What would lead out of there, and what is
// remote while offline, stays as it is.
std::string ResolvePath(const std::string& path);
// ResolvePath for any thread, as things are now.
std::function<std::string(const std::string& path)> PathResolver();
std::string PersistentDataPath();
std::string RuntimePath();

void Log(std::string_view message);
void Log(std::string_view source, std::string_view message);
void LogWarning(std::string_view message);
void LogWarning(std::string_view source, std::string_view message);
void LogError(std::string_view message);
void LogError(std::string_view source, std::string_view message);

void ResetForTests();

// Insides of the templates above.

namespace Details {

AsyncOperationHandle<> LoadAny(const std::string& key, const WantedType& type);
// None when no key is known.
GroupMembers::Handles LoadAll(const std::vector<std::string>& keys, const WantedType& type);
std::exception_ptr UnknownKeys(const std::vector<std::string>& keys);
void Track(const AsyncOperationHandle<>& handle);
bool ReleaseKnown(const ResultKey& thing);
void WarnOfUnknown(const ResultKey& thing, const std::type_info& type);

// One operation for what several bring.
template <class T>
AsyncOperationHandle<std::vector<T>> Join(GroupMembers::Handles members, const std::vector<std::string>& keys,
                                          const Delegate<void(const T&)>& callback) {
    std::unique_ptr<AsyncOperation> group;
    if (members.empty()) {
        group = std::make_unique<CompletedOperation<std::vector<T>>>(std::vector<T>(), UnknownKeys(keys));
    } else {
        for (const auto& member : members) {
            if (!callback) break;
            member.template Convert<T>().CompletedT(
                [callback](AsyncOperationHandle<T> done) { callback(done.Result()); });
        }
        group = std::make_unique<GroupOperationOf<T>>(std::move(members));
    }
    return AsyncOperation::StartAsync(std::move(group)).template Convert<std::vector<T>>();
}

}

template <class T>
AsyncOperationHandle<Asset<T>> LoadAssetAsync(const std::string& key) {
    return Details::LoadAny(key, WantedType::Of<T>()).template Convert<Asset<T>>();
}

template <class T>
AsyncOperationHandle<std::vector<Asset<T>>> LoadAssetsAsync(const std::vector<std::string>& keys,
                                                            Delegate<void(const Asset<T>&)> callback) {
    const auto list = Details::Join<Asset<T>>(Details::LoadAll(keys, WantedType::Of<T>()), keys, callback);
    Details::Track(list);
    return list;
}

template <class Thing>
bool Release(const Thing& thing) {
    if constexpr (std::derived_from<Thing, OperationHandle>) {
        Thing(thing).Release();
        return true;
    } else {
        return Details::ReleaseKnown(KeyOf(thing));
    }
}

template <class Thing>
bool ReleaseAsset(const Thing& thing) {
    if (Release(thing)) return true;
    Details::WarnOfUnknown(KeyOf(thing), typeid(Thing));
    return false;
}

}
