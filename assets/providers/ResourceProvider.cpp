/*
 * Links a provider's work to the operation that waits for it. Execute gives the provider a
 * RequestHandle, and the provider answers through Succeed or Fail, at once or later. Both lead to
 * OnProvided, which checks the class of the resource and completes the operation. The resource is
 * held until Destroy gives it back.
 */
#include "assets/providers/ResourceProvider.h"

#include "assets/operations/AssetErrors.h"
#include "assets/operations/GroupOperation.h"
#include "platform/core/Format.h"

namespace Foundation {

RequestHandle::RequestHandle(const ProviderOperation& operation) : _id(operation.Id()) {}

ProviderOperation& RequestHandle::Operation() const {
    // Looked up by id on each call, so that a handle kept by a late callback never points to an
    // operation that is gone. A second answer to the same request throws.
    AsyncOperation* const operation = AsyncOperation::Find(_id);
    if (!operation || operation->IsCompleted()) throw RequestCompletedException();
    return static_cast<ProviderOperation&>(*operation);
}

const LocationPtr& RequestHandle::Location() const { return Operation().Location(); }
const WantedType& RequestHandle::Type() const { return Operation().Type(); }
std::vector<AnyAsset> RequestHandle::GetDependencies() const {
    return ResourcesOf(Operation().Dependencies());
}

void RequestHandle::SetProgressCallback(std::function<float()> callback) const {
    Operation().SetProgressCallback(std::move(callback));
}

void RequestHandle::Succeed(AnyAsset resource) const {
    Operation().OnProvided(std::move(resource), true, nullptr);
}
void RequestHandle::Fail(std::exception_ptr exception) const {
    Operation().OnProvided({}, false, std::move(exception));
}

std::vector<AnyAsset> ResourcesOf(const AsyncOperationHandle<>& group) {
    std::vector<AnyAsset> resources;
    if (!group.IsValid()) return resources;
    for (const auto& member : group.Convert<GroupMembers::Handles>().Result()) {
        // Each member gets an entry, empty if it is no ProviderOperation, so that positions match
        // the dependencies. CatalogDataProvider relies on this when it tells its two hashes apart.
        const auto* provided = dynamic_cast<const ProviderOperation*>(&member.Operation());
        resources.push_back(provided ? provided->Resource() : AnyAsset());
    }
    return resources;
}

ProviderOperation::ProviderOperation(std::shared_ptr<ResourceProvider> provider, LocationPtr location,
                                     const WantedType& type, AsyncOperationHandle<> dependencies)
    : _provider(std::move(provider)),
      _location(std::move(location)),
      _type(type),
      _dependencies(dependencies) {
    if (_provider->IgnoresDependencyFailure()) IgnoreDependencyFailure();
}

void ProviderOperation::Execute() { _provider->ProvideAsync(RequestHandle(*this)); }

void ProviderOperation::OnProvided(AnyAsset resource, bool success, std::exception_ptr exception) {
    // Lets go of what the callback holds, such as a finished download.
    _progress = {};
    if (success) {
        _result = _type.Take(resource);
        if (!_result) {
            success = false;
            exception = std::make_exception_ptr(InvalidOperation(
                Format("Provider {0} provided a result of type '{1}', expected '{2}", _provider->Name(),
                       resource ? resource.Type->name : "", ShortTypeName(_type.Class))));
        }
        // Kept even if its class was wrong, so that Destroy still gives it back to the provider.
        _resource = std::move(resource);
    }
    Complete(success, std::move(exception));
}

float ProviderOperation::Progress() const {
    if (IsCompleted() || !_progress) return IsCompleted() ? 1 : 0;
    const float own = _progress();
    // Own work and dependencies count half each: 0.5 of its own with finished dependencies gives
    // (0.5 + 1) * 0.5 = 0.75.
    return _dependencies.IsValid() ? (own + _dependencies.Progress()) * 0.5f : own;
}

std::string ProviderOperation::DebugName() const {
    return Format("Resource<{0},{1}>({2})", Id(), ShortTypeName(_type.Class), _location->LoadPath);
}

void ProviderOperation::Destroy() {
    // The resource goes before the dependencies, since it may rest on them, as an asset does on
    // its bundle.
    if (_resource) _provider->Release(_resource);
    if (_dependencies.IsValid()) _dependencies.Release();
}

}
