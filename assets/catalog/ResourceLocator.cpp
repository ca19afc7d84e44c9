/*
 * Finds locations by key, by class or by both, by walking lists in stored order. What it returns
 * points into the locator's own storage and shares ownership of the locator.
 */
#include "assets/catalog/ResourceLocator.h"

namespace Foundation {

ResourceLocator::ResourceLocator(std::vector<std::pair<std::string, ResourceLocation>> named) {
    // The keys point into it.
    _locations.reserve(named.size());
    // Pairs with the same key gather under it in the order given.
    for (auto& [key, location] : named) _keys[key].push_back(&_locations.emplace_back(std::move(location)));
}

LocationPtr ResourceLocator::LocateFirst(const std::string& key, const WantedType& type) const {
    const auto found = _keys.find(key);
    if (found == _keys.end()) return nullptr;
    for (const ResourceLocation* location : found->second) {
        // Owns the locator and points at the location. The locator must therefore itself be held
        // by a shared_ptr, or shared_from_this throws.
        if (type.Matches(location->ResourceType)) return {shared_from_this(), location};
    }
    return nullptr;
}

LocationList ResourceLocator::Locate(const std::string& key, const WantedType& type) const {
    LocationList list;
    const auto found = _keys.find(key);
    if (found == _keys.end()) return list;
    for (const ResourceLocation* location : found->second) {
        if (type.Matches(location->ResourceType)) list.emplace_back(shared_from_this(), location);
    }
    return list;
}

LocationList ResourceLocator::Locate(const WantedType& type) const {
    LocationList list;
    // Walks the storage, not the keys, where a location may stand several times.
    for (const ResourceLocation& location : _locations) {
        if (type.Matches(location.ResourceType)) list.emplace_back(shared_from_this(), &location);
    }
    return list;
}

}
