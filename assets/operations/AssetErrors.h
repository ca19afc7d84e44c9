#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <variant>
#include <vector>

#include "platform/core/Error.h"

// Why operations of the asset system fail.
namespace Foundation {

using namespace Platform;

struct ResourceLocation;

// No catalog knows the key, or none of the keys.
class InvalidKeyException : public Error {
  public:
    explicit InvalidKeyException(const std::string& key);
    explicit InvalidKeyException(const std::vector<std::string>& keys);

    std::variant<std::string, std::vector<std::string>> Key;
};

class DependencyException : public Error {
  public:
    using Error::Error;
};
class DependencyFailedException : public DependencyException {
  public:
    explicit DependencyFailedException(std::exception_ptr inner)
        : DependencyException("Dependency failed", std::move(inner)) {}
};

class ResourceManagerException : public Error {
  public:
    using Error::Error;
};
// No provider takes what the catalog says of a location.
class ResourceProviderException : public ResourceManagerException {
  public:
    ResourceProviderException(const std::string& message, std::shared_ptr<const ResourceLocation> location,
                              const std::type_info& desiredType)
        : ResourceManagerException(message), Location(std::move(location)), DesiredType(&desiredType) {}

    std::shared_ptr<const ResourceLocation> Location;
    const std::type_info* DesiredType;
};

// A provider answered a request twice, or asked after it what was wanted.
class RequestCompletedException : public Error {
  public:
    RequestCompletedException() : Error("The request has completed") {}
};

class InitializationException : public Error {
  public:
    using Error::Error;
};

}
