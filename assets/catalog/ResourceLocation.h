#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"

namespace Foundation {

using namespace Platform;

// How a file is fetched from the content server.
struct RequestOptions {
    int64_t Size = 0;
    bool ChunkedTransfer = false;
    uint32_t Crc = 0;
    std::string Hash;  // the version, in 32 hexadecimal digits
    int32_t RedirectLimit = 0;
    int32_t RetryCount = 0;
    int32_t Timeout = 0;  // in seconds; as below 0, the usual
    FIELDS(AS(Size, "_size"), AS(ChunkedTransfer, "_chunkedTransfer"), AS(Crc, "_crc"), AS(Hash, "_hash"),
           AS(RedirectLimit, "_redirectLimit"), AS(RetryCount, "_retryCount"), AS(Timeout, "_timeout"));
};
struct AssetBundleRequestOptions : RequestOptions {};
struct UnbundledAssetRequestOptions : RequestOptions {};

// Where a resource lives and who provides it.
struct ResourceLocation {
    std::string LoadPath;
    std::string ProviderName;
    const AssetType* ResourceType = nullptr;  // none: nobody who asks for a class finds it
    std::variant<std::monostate, AssetBundleRequestOptions, UnbundledAssetRequestOptions,
                 std::vector<std::string>>
        ProviderData;
    std::string PrimaryKey;

    // What must be there first. Locations with the same hash need the same; 0 tells nothing.
    std::span<const ResourceLocation* const> Dependencies;
    int32_t DependenciesHash = 0;

    template <class T>
    const T* DataAs() const {
        return std::get_if<T>(&ProviderData);
    }
    const RequestOptions* Options() const;

    std::string ToString() const;
    // Two catalogs may know the same place.
    bool IsSame(const ResourceLocation& other) const;
};

// Holds the catalog that the location stands in. Catalogs never change, so any thread may read them.
using LocationPtr = std::shared_ptr<const ResourceLocation>;
using LocationList = std::vector<LocationPtr>;

LocationList DependenciesOf(const LocationPtr& location);

// Whether a path is fetched through the web, and from another machine.
bool PathShouldUseWebRequest(std::string_view path);
bool IsRemotePath(std::string_view path);

}
