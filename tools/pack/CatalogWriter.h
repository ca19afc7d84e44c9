#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "assets/catalog/ResourceLocation.h"

namespace Pack {

// One place in a catalog, under its own key.
struct CatalogEntry {
    std::string Key;
    std::string LoadPath;
    std::string Provider;
    std::string Type;             // as registered; empty for none
    std::string DependenciesKey;  // the key of one entry, or of a list
    int32_t DependenciesHash = 0;
    decltype(Foundation::ResourceLocation::ProviderData) Data;
};

// A key that names several entries, by their own keys.
struct CatalogList {
    std::string Key;
    std::vector<std::string> Entries;
};

// The catalog as JSON. The same entries give the same text.
std::string WriteCatalog(const std::vector<CatalogEntry>& entries,
                         const std::vector<CatalogList>& lists = {});

// The settings document, whose own catalog says where the real ones are.
std::string WriteSettings(std::string_view version);

}
