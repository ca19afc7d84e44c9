#pragma once

#include <string_view>
#include <vector>

#include "platform/scene/SceneObject.h"

// Searches in all loaded scenes: active objects only, in the order of scenes and trees. They keep an index,
// so that asking every frame until something turns up costs nothing.
namespace Platform {

SceneObject* FindByName(std::string_view name);
SceneObject* FindByTag(std::string_view tag);

template <class T>
T* Find();
template <class T>
std::vector<T*> FindAll();

class TypeIndex {
  public:
    // Components of active objects, by class.
    static const std::vector<Component*>& Of(const ComponentType& type);
    static void SortByTree(std::vector<Component*>& components);
    static void Add(Component& component);
    static void Remove(Component& component);
};

template <class T>
std::vector<T*> FindAll() {
    std::vector<Component*> found;
    for (const ComponentType* type : ComponentType::All()) {
        for (Component* component : TypeIndex::Of(*type)) {
            if (!ComponentAs<T>(component)) break;
            found.push_back(component);
        }
    }
    TypeIndex::SortByTree(found);
    std::vector<T*> all;
    all.reserve(found.size());
    for (Component* component : found) all.push_back(ComponentAs<T>(component));
    return all;
}

template <class T>
T* Find() {
    const std::vector<T*> all = FindAll<T>();
    return all.empty() ? nullptr : all.front();
}

}
