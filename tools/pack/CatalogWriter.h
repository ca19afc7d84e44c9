#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/catalog/ResourceLocation.h"

namespace Pack {

// One place in a catalog. Its first key is its own; it may stand under others too.
struct CatalogEntry {
    std::vector<std::string> Keys;
    std::string LoadPath;
    std::string Provider;
    std::string Type;  // as registered; empty for none
    std::string DependenciesKey;
    int32_t DependenciesHash = 0;
    decltype(Foundation::ResourceLocation::ProviderData) Data;
};

// The catalog as JSON. The same entries give the same text.
std::string WriteCatalog(const std::vector<CatalogEntry>& entries);

// The settings document, whose own catalog says where the real ones are.
std::string WriteSettings(std::string_view version);

}
