#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "assets/catalog/ResourceLocation.h"
#include "assets/catalog/WantedType.h"
#include "assets/operations/AsyncOperation.h"

namespace Foundation {

class ProviderOperation;

// One request to a provider, which answers it once, at once or later.
class RequestHandle {
  public:
    explicit RequestHandle(const ProviderOperation& operation);

    // Throws RequestCompletedException once it is answered, as all that follows.
    ProviderOperation& Operation() const;

    const LocationPtr& Location() const;
    const WantedType& Type() const;
    // What the locations that this one depends on have brought, in their order.
    std::vector<AnyAsset> GetDependencies() const;
    void SetProgressCallback(std::function<float()> callback) const;

    void Succeed(AnyAsset resource) const;
    void Fail(std::exception_ptr exception = nullptr) const;
    void Fail(const std::string& error) const { Fail(std::make_exception_ptr(Error(error))); }

    // As messages name it.
    static constexpr const char* Name = "Foundation.AssetSystem.Providers.RequestHandle";

  private:
    int32_t _id;
};

// Knows how to obtain one kind of resource.
class ResourceProvider : public std::enable_shared_from_this<ResourceProvider> {
  public:
    virtual ~ResourceProvider() = default;

    // By which catalogs name it.
    virtual std::string Name() const = 0;
    // What it gives when nobody asks for a certain class.
    virtual const WantedType& DefaultType() const { return WantedType::Of<AnyAsset>(); }
    // Asked only where somebody wants a certain class.
    virtual bool CanProvide(const WantedType& type) const {
        return DefaultType().IsAny() || DefaultType() == type;
    }
    virtual void ProvideAsync(RequestHandle request) = 0;
    // Undoes what providing did, once nobody holds the resource.
    virtual void Release(const AnyAsset&) {}

    // Failed requests give no reason.
    virtual bool IgnoresFailures() const { return false; }
    // It is asked also when what a location depends on could not be had.
    virtual bool IgnoresDependencyFailure() const { return false; }
};

// What the members of a group of operations were given by their providers.
std::vector<AnyAsset> ResourcesOf(const AsyncOperationHandle<>& group);

// Provides one location, after what it depends on.
class ProviderOperation final : public AsyncOperation {
  public:
    // Takes the handle of the dependencies over.
    ProviderOperation(std::shared_ptr<ResourceProvider> provider, LocationPtr location,
                      const WantedType& type, AsyncOperationHandle<> dependencies);

    const LocationPtr& Location() const { return _location; }
    const WantedType& Type() const { return _type; }
    // As the provider gave it.
    const AnyAsset& Resource() const { return _resource; }
    const AsyncOperationHandle<>& Dependencies() const { return _dependencies; }
    void SetProgressCallback(std::function<float()> callback) { _progress = std::move(callback); }
    void OnProvided(AnyAsset resource, bool success, std::exception_ptr exception);

    std::string DebugName() const override;
    float Progress() const override;
    const std::type_info& ResultType() const override { return _type.Result; }
    const void* Result() const override { return _result.get(); }
    ResultKey Key() const override { return _result ? _type.Key(_result.get()) : ResultKey(); }

  private:
    void Execute() override;
    void Destroy() override;

    const std::shared_ptr<ResourceProvider> _provider;
    const LocationPtr _location;
    const WantedType& _type;
    AsyncOperationHandle<> _dependencies;
    std::function<float()> _progress;
    AnyAsset _resource;
    std::shared_ptr<const void> _result;
};

}
