#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "assets/catalog/ResourceLocator.h"
#include "platform/core/Fields.h"

namespace Foundation {

// The name of a class as catalogs write it: only the last part of it counts.
struct SerializedType {
    std::string AssemblyName;
    std::string Name;
    FIELDS(AS(AssemblyName, "_assemblyName"), AS(Name, "_name"));

    // Nothing uses it yet.
    std::string ToString() const;
};

// A content catalog as it is stored: lists of names, and packed blobs in Base64 that refer to them by index.
struct ResourceCatalogData {
    std::string ProviderData;
    std::string Entries;
    std::string Keys;
    std::string KeyToEntries;
    std::vector<std::string> Providers;
    std::vector<SerializedType> Types;
    FIELDS(AS(ProviderData, "_providerData"), AS(Entries, "_entries"), AS(Keys, "_keys"),
           AS(KeyToEntries, "_keyToEntries"), AS(Providers, "_providers"), AS(Types, "_types"));

    // Throws for a catalog that is damaged anywhere.
    using ResolvePath = std::function<std::string(const std::string& path)>;
    std::shared_ptr<const ResourceLocator> CreateLocator(const ResolvePath& resolve) const;

    // Its single lists, which throw likewise.
    std::vector<std::string> ReadKeys() const;
    std::vector<decltype(ResourceLocation::ProviderData)> ReadProviderData() const;
    // The load paths as they are stored.
    std::vector<std::string> ReadLocations() const;
};

}
