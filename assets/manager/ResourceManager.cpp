/*
 * Starts the operations that load resources, instances and scenes, and finds them again by
 * location or by result. ProvideResourceAsync looks in the operation cache, or else picks a
 * provider, provides the dependencies by calling itself, and starts a new operation that waits for
 * them. Two maps serve different ends: the cache leads from path and type to an operation worth
 * sharing, and the result map from a finished result to the handle that releases it. Callbacks at
 * an operation's unfitness or end take the entries out again. Unloading a scene also releases its
 * handle and the instances that vanished with it.
 */
#include "assets/manager/ResourceManager.h"

#include <algorithm>

#include "assets/manager/InstanceOperation.h"
#include "assets/manager/SceneOperations.h"
#include "assets/operations/AssetErrors.h"
#include "assets/operations/GroupOperation.h"
#include "assets/providers/ResourceProvider.h"
#include "foundation/Logger.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"

namespace Foundation {

namespace {

ResourceManager* s_manager = nullptr;

// Has failed when it starts, and would have brought anything.
class FailedOperation final : public AsyncOperation {
  public:
    FailedOperation(const std::type_info& type, std::exception_ptr exception)
        : _type(type), _exception(std::move(exception)) {}
    std::string DebugName() const override {
        return "Completed<" + ShortTypeName(_type) + ">(" + NameOf(Status()) + ")";
    }
    const std::type_info& ResultType() const override { return _type; }
    const void* Result() const override { return nullptr; }

  private:
    void Execute() override { Complete(false, _exception); }

    const std::type_info& _type;
    const std::exception_ptr _exception;
};

}

ResourceManager& ResourceManager::Get() {
    if (!s_manager) s_manager = new ResourceManager;
    return *s_manager;
}

ResourceManager::ResourceManager()
    : _sceneUnloaded(Scenes::OnUnloaded.Add(Bind<&ResourceManager::OnSceneUnloaded>(this))) {}

void ResourceManager::ResetForTests() {
    delete std::exchange(s_manager, nullptr);
    AsyncOperation::ResetForTests();
}

void ResourceManager::Log(std::string_view message) { Logger::Get("ResourceManager").Log(message); }
void ResourceManager::LogWarning(std::string_view message) {
    Logger::Get("ResourceManager").LogWarning(message);
}
void ResourceManager::LogError(std::string_view message) { Logger::Get("ResourceManager").LogError(message); }

void ResourceManager::AddProvider(std::shared_ptr<ResourceProvider> provider) {
    if (!provider) throw ArgumentNull("provider");
    if (std::ranges::find(_providers, provider) == _providers.end())
        _providers.push_back(std::move(provider));
}

void ResourceManager::RemoveProvider(const std::shared_ptr<ResourceProvider>& provider) {
    if (!provider) throw ArgumentNull("provider");
    std::erase(_providers, provider);
}

std::shared_ptr<ResourceProvider> ResourceManager::GetProvider(const std::string& name,
                                                               const WantedType& type) const {
    // Searched from the back, so a provider added later hides an earlier one of the same name,
    // provided that it can bring the type.
    const auto found = std::find_if(_providers.rbegin(), _providers.rend(), [&](const auto& provider) {
        return provider->Name() == name && (type.IsAny() || provider->CanProvide(type));
    });
    return found == _providers.rend() ? nullptr : *found;
}

AsyncOperationHandle<> ResourceManager::CreateFailedOperation(const WantedType& type,
                                                              std::exception_ptr exception) {
    return AsyncOperation::StartAsync(std::make_unique<FailedOperation>(type.Result, std::move(exception)));
}

AsyncOperationHandle<> ResourceManager::ProvideResourceAsync(const LocationPtr& location,
                                                             const WantedType& wanted, bool cached) {
    if (!location) throw ArgumentNull("location");
    std::shared_ptr<ResourceProvider> provider;
    const WantedType* type = &wanted;
    if (wanted.IsAny()) {
        provider = GetProvider(location->ProviderName, wanted);
        // A request for any type takes on the provider's default type before the cache is
        // searched, so it shares an entry with one that names that type. The key compares the
        // type's address, so it has to be that very object.
        if (provider) type = &provider->DefaultType();
    }
    const auto known = _operationCache.find({location->LoadPath, type});
    // The same path and type can belong to a location that differs otherwise. Such an operation is
    // not shared; when caching is asked for, the new one takes its entry below.
    if (known != _operationCache.end() && known->second->Location()->IsSame(*location)) {
        known->second->Retain();
        return known->second->Handle();
    }

    if (!provider) provider = GetProvider(location->ProviderName, *type);
    if (!provider) {
        const std::string error = Format("ProvideResourceAsync: failed to get provider '{0}' for type '{1}'",
                                         location->ProviderName, ShortTypeName(type->Class));
        // Where nobody wants a certain class, the failure itself says enough.
        if (!wanted.IsAny()) LogError(error);
        return CreateFailedOperation(
            *type, std::make_exception_ptr(ResourceProviderException(error, location, type->Class)));
    }
    // An operation enters the cache only after its dependencies were asked for, so the cache
    // cannot catch a circle. Where A needs B and B needs A, the list holds A and B when A is asked
    // for again, and that inner request fails instead of recursing for ever.
    if (std::ranges::find(_beingProvided, location.get()) != _beingProvided.end()) {
        const std::string error = location->LoadPath + " depends on itself";
        return CreateFailedOperation(
            *type, std::make_exception_ptr(ResourceProviderException(error, location, type->Class)));
    }
    _beingProvided.push_back(location.get());
    // Taken off on every way out, also when a dependency throws; otherwise the location would
    // count as depending on itself at the next request.
    const GiveBack provided([this] { _beingProvided.pop_back(); });

    const auto dependencies = ProvideDependenciesAsync(location);
    auto operation = std::make_unique<ProviderOperation>(provider, location, *type, dependencies);
    if (cached) {
        // Not assigned: the key of an older one lies in that operation.
        const Asked asked{operation->Location()->LoadPath, type};
        _operationCache.erase(asked);
        _operationCache.emplace(asked, operation.get());
        operation->WhenUnfit(Bind<&ResourceManager::OnUnfit>(this));
    }
    // Started only now, with the cache entry and the callback in place, so that one which turns
    // unfit during its start is found by OnUnfit.
    return AsyncOperation::StartAsync(std::move(operation), dependencies);
}

AsyncOperationHandle<> ResourceManager::ProvideDependenciesAsync(const LocationPtr& location) {
    if (location->Dependencies.empty()) return {};
    GroupMembers::Handles members;
    for (const LocationPtr& dependency : DependenciesOf(location)) {
        members.push_back(ProvideResourceAsync(dependency, WantedType::Of<AnyAsset>()));
    }
    return AsyncOperation::StartAsync(std::make_unique<GroupOperation>(std::move(members)));
}

bool ResourceManager::RemoveCachedOperation(const ResourceLocation& location, const WantedType& type) {
    // Whoever wants no certain class gets the provider's own.
    const auto provider = type.IsAny() ? GetProvider(location.ProviderName, type) : nullptr;
    return _operationCache.erase({location.LoadPath, provider ? &provider->DefaultType() : &type}) > 0;
}

void ResourceManager::OnUnfit(const AsyncOperation& operation) {
    const auto& provided = static_cast<const ProviderOperation&>(operation);
    const auto found = _operationCache.find({provided.Location()->LoadPath, &provided.Type()});
    // A later one may have taken its place.
    if (found != _operationCache.end() && found->second == &provided) _operationCache.erase(found);
}

void ResourceManager::TrackHandle(const AsyncOperationHandle<>& handle) {
    if (!handle.IsValid()) return;
    if (handle.IsCompleted()) {
        OnTrackedCompleted(handle);
    } else {
        handle.Operation().CompletedFirst(Bind<&ResourceManager::OnTrackedCompleted>(this));
    }
}

void ResourceManager::OnTrackedCompleted(AsyncOperationHandle<> handle) {
    const ResultKey key = handle.Operation().Key();
    // Failures and results without a key are not tracked, so Release by result does not know them.
    if (handle.Status() != AsyncOperationStatus::Succeeded || !key) return;
    // The first handle for a result keeps the entry. No reference is taken, so tracking does not
    // keep the operation alive; the Destroyed callback clears the entry.
    if (!_resultToHandle.try_emplace(key, handle).second) return;
    handle.Destroyed(Bind<&ResourceManager::OnTrackedDestroyed>(this));
}

void ResourceManager::OnTrackedDestroyed(AsyncOperationHandle<> handle) {
    const auto found = _resultToHandle.find(handle.Operation().Key());
    if (found != _resultToHandle.end() && found->second == handle) _resultToHandle.erase(found);
}

bool ResourceManager::Release(const ResultKey& thing) {
    const auto found = _resultToHandle.find(thing);
    if (found == _resultToHandle.end()) return false;
    // A copy, because this may be the last reference: the operation's end then runs
    // OnTrackedDestroyed, which erases the entry that was just found.
    AsyncOperationHandle<> handle = found->second;
    handle.Release();
    return true;
}

void ResourceManager::ReleaseAllResources() {
    // The map is emptied first, so that OnTrackedDestroyed cannot erase from it during the loop.
    // Releasing one may end another, hence the check of each handle.
    for (auto& [key, handle] : std::exchange(_resultToHandle, {})) {
        if (handle.IsValid()) handle.Operation().ReleaseAll();
    }
    // What somebody still holds may lose its bundle now: nobody new gets a share of it.
    _operationCache.clear();
}

void ResourceManager::CleanupTrackedObjects() {
    // A copy: each that ends takes its entry out, and may end others.
    for (const auto& [key, handle] : decltype(_resultToHandle)(_resultToHandle)) {
        if (handle.IsValid() && handle.Operation().IsResultDestroyed()) handle.Operation().ReleaseAll();
    }
}

const std::shared_ptr<InstanceProvider>& ResourceManager::GetInstanceProvider() {
    if (!_instanceProvider) _instanceProvider = std::make_shared<DefaultInstanceProvider>();
    return _instanceProvider;
}

void ResourceManager::SetInstanceProvider(std::shared_ptr<InstanceProvider> provider) {
    // Operations keep the provider that they were made with, so those already started give their
    // object back to the disposed one. Null is allowed: GetInstanceProvider then makes a default
    // provider.
    if (_instanceProvider) _instanceProvider->Dispose();
    _instanceProvider = std::move(provider);
}

AsyncOperationHandle<Ref<SceneObject>> ResourceManager::ProvideInstanceAsync(
    const LocationPtr& location, const InstantiationParameters& parameters, bool track) {
    const auto original = ProvideResourceAsync<SceneObject>(location);
    auto operation = std::make_unique<InstanceOperation>(GetInstanceProvider(), original, parameters);
    const auto handle = AsyncOperation::StartAsync(std::move(operation), original);
    // Handles of ended instances are swept out here, at each new request, and nowhere else.
    std::erase_if(_instances, [](const auto& instance) { return !instance.IsValid(); });
    _instances.push_back(handle);
    if (track) TrackHandle(handle);
    return handle.Convert<Ref<SceneObject>>();
}

ResourceManager::SceneHandle ResourceManager::ProvideSceneAsync(const LocationPtr& location, LoadMode mode,
                                                                int32_t priority) {
    if (!location) throw ArgumentNull("location");
    const auto bundles = ProvideDependenciesAsync(location);
    const auto handle = AsyncOperation::StartAsync(
        std::make_unique<SceneLoadOperation>(location, mode, priority, bundles), bundles);
    _sceneInstances.push_back(handle.Convert<SceneInstancePtr>());
    TrackHandle(handle);
    return _sceneInstances.back();
}

ResourceManager::SceneHandle ResourceManager::ReleaseSceneAsync(const SceneHandle& scene, bool autoRelease) {
    if (!scene.IsValid()) throw ArgumentError("sceneHandle", "sceneHandle");
    const auto unload = AsyncOperation::StartAsync(std::make_unique<SceneUnloadOperation>(scene), scene);
    // The reference to the unload operation goes by itself at completion, so with autoRelease the
    // caller must not release the returned handle again.
    if (autoRelease) unload.Completed([](AsyncOperationHandle<> done) { done.Release(); });
    return unload.Convert<SceneInstancePtr>();
}

ResourceManager::SceneHandle ResourceManager::ReleaseSceneAsync(const SceneInstancePtr& scene,
                                                                bool autoRelease) {
    if (!scene) throw ArgumentNull("scene");
    // Works only for scenes whose load has succeeded and is still tracked; for others the answer
    // is an operation that carries the error, not an exception.
    const auto found = _resultToHandle.find(KeyOf(scene));
    if (found != _resultToHandle.end()) {
        return ReleaseSceneAsync(found->second.Convert<SceneInstancePtr>(), autoRelease);
    }
    const auto error = std::make_exception_ptr(Error("Unable to find handle for " + scene->ToString()));
    return AsyncOperation::StartAsync(std::make_unique<CompletedOperation<SceneInstancePtr>>(scene, error))
        .Convert<SceneInstancePtr>();
}

void ResourceManager::OnSceneUnloaded(const Scene& scene) {
    // Backwards by index, so erasing an entry does not shift those still to be visited. Handles
    // that are no longer valid are dropped in passing.
    for (size_t i = _sceneInstances.size(); i-- > 0;) {
        SceneHandle handle = _sceneInstances[i];
        const bool isThis = handle.IsValid() && handle.Result() && handle.Result()->Scene.get() == &scene;
        if (handle.IsValid() && !isThis) continue;
        _sceneInstances.erase(_sceneInstances.begin() + ptrdiff_t(i));
        if (isThis) handle.Release();
    }
    // Instances that went with it. What was moved out of it in time lives on.
    for (AsyncOperationHandle<>& handle : std::vector(_instances)) {
        // The loop runs over a copy, and releasing one instance may end another, so each is
        // checked again.
        if (!handle.IsValid()) continue;
        auto& instance = static_cast<InstanceOperation&>(handle.Operation());
        // A load still under way has no result either, hence the test for completion. The scene
        // number compared below was noted when the object was made.
        const bool isGone = instance.IsCompleted() && !instance.Handle().Result();
        if (isGone && instance.SceneNumber() == scene.Number()) instance.ReleaseAll();
    }
}

}
