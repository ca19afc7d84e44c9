#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/core/Error.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace Platform {

// What the scene knows of a class of components.
struct ComponentType {
    std::string name;  // under which templates know it
    const std::type_info* info;
    int32_t index;
    int order;
    bool hasStart, hasUpdate, hasLateUpdate, hasFixedUpdate, hasFields;
    Component* (*make)();
    // What templates can do with it: set where its .cpp file says COMPONENT(…).
    mutable const struct AuthoredType* authored = nullptr;

    template <class T>
    static const ComponentType& Of() {
        static const ComponentType& type = Register({
            .name = ShortTypeName(typeid(T)),
            .info = &typeid(T),
            .index = 0,
            .order = T::Order,
            .hasStart = Overrides(&T::OnStart),
            .hasUpdate = Overrides(&T::OnUpdate),
            .hasLateUpdate = Overrides(&T::OnLateUpdate),
            .hasFixedUpdate = Overrides(&T::OnFixedUpdate),
            .hasFields = HasFields<T>,
            .make = Maker<T>(),
        });
        return type;
    }

    // All classes that the program has used or registered so far.
    static const std::vector<const ComponentType*>& All();
    // "InitializeState", or with as many of its namespaces as tell it from others: "Deck::InitializeState".
    bool IsNamed(std::string_view name) const;
    // One that templates know. None also where the name fits several.
    static const ComponentType* ByName(std::string_view name);

  private:
    template <class Class>
    static constexpr bool Overrides(void (Class::*)()) {
        return !std::is_same_v<Class, Component>;
    }
    template <class T>
    static auto Maker() -> Component* (*)() {
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            return []() -> Component* { return new T; };
        } else {
            return nullptr;
        }
    }
    static const ComponentType& Register(ComponentType type);
};

// The component as a T, a base or an interface, or null. Remembers for each pair of classes where the one
// lies in the other: searches ask this millions of times.
template <class T>
T* ComponentAs(Component* component) {
    constexpr int32_t unknown = INT32_MIN, none = INT32_MIN + 1;
    static std::vector<int32_t> offsets;
    const size_t index = size_t(component->Type().index);
    if (index >= offsets.size()) offsets.resize(index + 1, unknown);
    int32_t& offset = offsets[index];
    if (offset == unknown) {
        T* const found = dynamic_cast<T*>(component);
        offset = found ? int32_t(reinterpret_cast<char*>(found) - reinterpret_cast<char*>(component)) : none;
    }
    if (offset == none) return nullptr;
    return reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset);
}

}
