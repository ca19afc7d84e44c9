#pragma once

#include <string>
#include <vector>

#include "platform/core/Error.h"

// Why operations of the asset system fail.
namespace Foundation {

using namespace Platform;

// No catalog knows the key, or none of the keys.
class InvalidKeyException : public Error {
  public:
    explicit InvalidKeyException(const std::string& key);
    explicit InvalidKeyException(const std::vector<std::string>& keys);
};

class DependencyFailedException : public Error {
  public:
    explicit DependencyFailedException(std::exception_ptr inner)
        : Error("Dependency failed", std::move(inner)) {}
};

// No provider takes what the catalog says of a location.
class ResourceProviderException : public Error {
  public:
    using Error::Error;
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
