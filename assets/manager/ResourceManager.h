#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/catalog/ResourceLocation.h"
#include "assets/catalog/WantedType.h"
#include "assets/manager/InstanceProvider.h"
#include "assets/manager/SceneInstance.h"
#include "assets/operations/AsyncOperation.h"

namespace Foundation {

class ProviderOperation;
class ResourceProvider;

// Turns locations into operations, which all who ask for the same share, and remembers which operation has
// brought what, so that a thing can be released by itself.
class ResourceManager : public Alive {
  public:
    static ResourceManager& Get();

    // The one added last is asked first.
    void AddProvider(std::shared_ptr<ResourceProvider> provider);
    // Nothing uses it yet.
    void RemoveProvider(const std::shared_ptr<ResourceProvider>& provider);
    void ClearProviders() { _providers.clear(); }

    // What the location depends on is provided first.
    AsyncOperationHandle<> ProvideResourceAsync(const LocationPtr& location, const WantedType& type,
                                                bool cached = true);
    template <class T>
    AsyncOperationHandle<Asset<T>> ProvideResourceAsync(const LocationPtr& location, bool cached = true) {
        return ProvideResourceAsync(location, WantedType::Of<T>(), cached).template Convert<Asset<T>>();
    }
    // Whoever asks from now on causes a new load; false where nobody had asked. Nothing uses it yet.
    bool RemoveCachedOperation(const ResourceLocation& location, const WantedType& type);
    // An operation that has failed already.
    static AsyncOperationHandle<> CreateFailedOperation(const WantedType& type, std::exception_ptr exception);

    // Once it has succeeded, what it brought can be released by itself.
    void TrackHandle(const AsyncOperationHandle<>& handle);
    // One reference of the operation that brought the thing; false when that is not known.
    bool Release(const ResultKey& thing);
    // All that is tracked, whoever else holds it.
    void ReleaseAllResources();
    // Releases what is tracked and was destroyed by somebody. Nothing uses it yet.
    void CleanupTrackedObjects();

    const std::shared_ptr<InstanceProvider>& GetInstanceProvider();
    void SetInstanceProvider(std::shared_ptr<InstanceProvider> provider);
    AsyncOperationHandle<Ref<SceneObject>> ProvideInstanceAsync(const LocationPtr& location,
                                                                const InstantiationParameters& parameters,
                                                                bool track);

    using SceneHandle = AsyncOperationHandle<SceneInstancePtr>;
    SceneHandle ProvideSceneAsync(const LocationPtr& location, LoadMode mode, int32_t priority);
    SceneHandle ReleaseSceneAsync(const SceneHandle& scene, bool autoRelease);
    SceneHandle ReleaseSceneAsync(const SceneInstancePtr& scene, bool autoRelease);

    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);

    static void ResetForTests();

  private:
    // The path is that of the operation's own location.
    struct Asked {
        std::string_view path;
        const WantedType* type;
        bool operator==(const Asked&) const = default;
        struct Hash {
            size_t operator()(const Asked& asked) const {
                return std::hash<std::string_view>()(asked.path) ^ std::hash<const void*>()(asked.type);
            }
        };
    };

    ResourceManager();
    std::shared_ptr<ResourceProvider> GetProvider(const std::string& name, const WantedType& type) const;
    AsyncOperationHandle<> ProvideDependenciesAsync(const LocationPtr& location);
    void OnUnfit(const AsyncOperation& operation);
    void OnTrackedCompleted(AsyncOperationHandle<> handle);
    void OnTrackedDestroyed(AsyncOperationHandle<> handle);
    void OnSceneUnloaded(const Scene& scene);

    std::vector<std::shared_ptr<ResourceProvider>> _providers;
    std::unordered_map<Asked, ProviderOperation*, Asked::Hash> _operationCache;
    std::vector<const ResourceLocation*> _beingProvided;
    std::unordered_map<ResultKey, AsyncOperationHandle<>, ResultKey::Hash> _resultToHandle;
    std::shared_ptr<InstanceProvider> _instanceProvider;
    std::vector<AsyncOperationHandle<>> _instances;
    std::vector<SceneHandle> _sceneInstances;
    Subscription _sceneUnloaded;
};

}
