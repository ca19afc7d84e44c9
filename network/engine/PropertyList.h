#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "platform/core/Error.h"

namespace ixengine::foundation {

// A value that knows its type, or nothing.
class Property {
  public:
    Property() = default;
    // The types are u8 to u64, s8 to s64, float, double, bool and string. Any other leaves the property
    // without a value; a text that is no such value throws.
    Property(std::string_view type, std::string_view value);

    template <class T>
    static Property Create(T value) {
        Property made;
        made.SetValue(std::move(value));
        return made;
    }

    // T's default where the value is no T: a u32 read as int32_t gives 0.
    template <class T>
    T GetValue() const {
        const T* value = std::get_if<T>(&_value);
        return value ? *value : T();
    }
    template <class T>
    void SetValue(T value) {
        _value = std::move(value);
    }

  private:
    std::variant<std::monostate, uint8_t, int8_t, uint16_t, int16_t, uint32_t, int32_t, uint64_t, int64_t,
                 float, double, bool, std::string>
        _value;
};

// What can be loaded from a text and then found by name.
class Resource {
  public:
    virtual ~Resource() = default;
    virtual bool Load(std::string_view text) = 0;
};

class PropertyList : public Resource {
  public:
    // <PropertyList><Property Name="PingInterval" Type="u32" Value="1000"/></PropertyList>
    // Throws at the first bad entry; those before it stay.
    bool Load(std::string_view text) override;

    // Throws where the key exists.
    void AddProperty(const std::string& key, Property property);
    const Property* FindProperty(const std::string& key) const;

    // Throws where the key is missing.
    template <class T>
    T GetValue(const std::string& key) const {
        const Property* property = FindProperty(key);
        if (!property) throw Platform::ArgumentError("There is no property " + key, key);
        return property->GetValue<T>();
    }

    // Adds nothing where the key is missing, and answers false.
    template <class T>
    bool SetValue(const std::string& key, T value) {
        const auto found = _properties.find(key);
        if (found == _properties.end()) return false;
        found->second.SetValue(std::move(value));
        return true;
    }

  private:
    std::map<std::string, Property> _properties;
};

// For any thread.
namespace ResourceLoader {

// Answers false where the key exists: the first resource stays.
bool AddResource(const std::string& key, std::shared_ptr<Resource> resource);
std::shared_ptr<Resource> FindResource(const std::string& key);

// Throws where the resource is no T.
template <class T>
std::shared_ptr<T> FindResource(const std::string& key) {
    const std::shared_ptr<Resource> found = FindResource(key);
    return found ? std::shared_ptr<T>(found, &dynamic_cast<T&>(*found)) : nullptr;
}

}

}
