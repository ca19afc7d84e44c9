/*
 * Keeps one entry for each interface type, with an untyped pointer and the life of the object
 * behind it. Lookups go through Living, so an entry whose object has gone counts as absent, though
 * it stays in the map until it is replaced, removed or cleared.
 */
#include "foundation/ServiceRegistry.h"

#include <typeindex>
#include <unordered_map>

#include "foundation/Reset.h"

namespace Foundation::inline Services {

namespace {

// The pointer is turned into a T* before it loses its type, and GetService casts it back under the
// same key. Another pointer type here would break that cast.
struct Entry {
    void* service;  // as a pointer to the interface
    Life life;
};

std::unordered_map<std::type_index, Entry>& Entries() {
    static std::unordered_map<std::type_index, Entry> services;
    return services;
}

const OnReset s_reset([] { Entries().clear(); });

const Entry* Living(std::type_index type) {
    const auto found = Entries().find(type);
    return found != Entries().end() && found->second.life ? &found->second : nullptr;
}

}

void ServiceRegistry::Register(const std::type_info& type, void* service, Life life) {
    // An entry whose object has gone is no duplicate; the next line overwrites it.
    if (Living(type)) Throw::ArgumentException_DuplicateKey(ShortTypeName(type));
    Entries()[type] = {service, life};
}
void ServiceRegistry::Unregister(const std::type_info& type) { Entries().erase(type); }
void ServiceRegistry::UnregisterAll() { Entries().clear(); }

void* ServiceRegistry::Find(const std::type_info& type) {
    const Entry* entry = Living(type);
    return entry ? entry->service : nullptr;
}
bool ServiceRegistry::Has(const std::type_info& type) { return Living(type); }

}
