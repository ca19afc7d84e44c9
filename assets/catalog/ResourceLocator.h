#pragma once

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "assets/catalog/ResourceLocation.h"
#include "assets/catalog/WantedType.h"

namespace Foundation {

// The keys of one catalog and the locations that each of them names. It is filled once and then never
// changes. A location that somebody holds keeps all of it.
class ResourceLocator : public std::enable_shared_from_this<ResourceLocator> {
  public:
    ResourceLocator() = default;
    // For places that no catalog knows, by their keys: AssetSystem::AddLocator takes it. What they depend on
    // has to outlive it. Nothing uses it yet.
    explicit ResourceLocator(std::vector<std::pair<std::string, ResourceLocation>> named);

    // Locations of that class, in the catalog's order; empty when there is none.
    LocationList Locate(const std::string& key, const WantedType& type) const;
    // The first of them, or null.
    LocationPtr LocateFirst(const std::string& key, const WantedType& type) const;
    // All of that class, each once.
    LocationList Locate(const WantedType& type) const;

  private:
    friend struct ResourceCatalogData;
    using Named = std::vector<const ResourceLocation*>;

    std::vector<ResourceLocation> _locations;
    std::unordered_map<std::string, Named> _keys;
};

}
