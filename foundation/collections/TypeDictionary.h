#pragma once

#include <typeindex>
#include <unordered_map>
#include <utility>

#include "foundation/Throw.h"

namespace Foundation::inline Collections::inline Specialized {

using namespace Platform;

// A map from exact types: TypeDictionary<int> order; order.Add(typeid(Weapon), 1);
// Nothing uses it yet.
template <class T>
class TypeDictionary {
  public:
    explicit TypeDictionary(size_t capacity = 0) : _values(capacity) {}

    void Add(const std::type_info& type, T value) {
        if (!_values.try_emplace(type, std::move(value)).second) {
            Throw::ArgumentException_DuplicateKey(ShortTypeName(type));
        }
    }
    bool Remove(std::type_index type) { return _values.erase(type) > 0; }

    // None when the type is not there.
    T* TryGetValue(std::type_index type) {
        const auto found = _values.find(type);
        return found == _values.end() ? nullptr : &found->second;
    }

  private:
    std::unordered_map<std::type_index, T> _values;
};

}
