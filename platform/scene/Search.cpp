/*
 * Answers searches from indexes and puts the results in tree order. TypeIndex keeps a list per
 * component type, and each component remembers its slot there, so leaving needs no search but
 * shuffles the list. Order is made when it is asked for, by comparing the number lists of
 * PlaceInTree.
 */
#include "platform/scene/Search.h"

#include <algorithm>

#include "platform/scene/NameIndex.h"
#include "platform/scene/Scene.h"

namespace Platform {

namespace {

std::vector<std::vector<Component*>>& ByType() {
    static std::vector<std::vector<Component*>> all;
    return all;
}

// Scene, then sibling numbers from the top down.
std::vector<int> PlaceInTree(const SceneObject& object) {
    // Lists compare number by number: the third child of a scene's first root has {scene, 0, 2}. A
    // parent's list begins its child's and so sorts before it.
    std::vector<int> place;
    const SceneObject* top = &object;
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        place.push_back(at->SiblingIndex());
        top = at;
    }
    place.push_back(top->GetScene() ? top->GetScene()->Number() : 0);
    std::ranges::reverse(place);
    return place;
}

SceneObject* FirstInTree(const std::vector<SceneObject*>& objects) {
    if (objects.size() < 2) return objects.empty() ? nullptr : objects.front();
    return *std::ranges::min_element(objects, {}, [](const SceneObject* o) { return PlaceInTree(*o); });
}

}

const std::vector<Component*>& TypeIndex::Of(const ComponentType& type) {
    auto& all = ByType();
    if (all.size() <= size_t(type.index)) all.resize(size_t(type.index) + 1);
    return all[size_t(type.index)];
}

void TypeIndex::Add(Component& component) {
    if (component._typeSlot >= 0) return;
    auto& of = const_cast<std::vector<Component*>&>(Of(component.Type()));
    component._typeSlot = int32_t(of.size());
    of.push_back(&component);
}

void TypeIndex::Remove(Component& component) {
    if (component._typeSlot < 0) return;
    auto& of = const_cast<std::vector<Component*>&>(Of(component.Type()));
    // The last component fills the gap: A, B, C without A becomes C, B. If the last one itself
    // leaves, its own slot is written back, so -1 must be set afterwards.
    of[size_t(component._typeSlot)] = of.back();
    of.back()->_typeSlot = component._typeSlot;
    of.pop_back();
    component._typeSlot = -1;
}

void TypeIndex::SortByTree(std::vector<Component*>& components) {
    if (components.size() < 2) return;
    std::vector<std::pair<std::vector<int>, Component*>> placed;
    for (Component* component : components) {
        std::vector<int> place = PlaceInTree(component->Object());
        // Counted back from the end, three components get -3, -2 and -1, below any child's number,
        // which starts at 0.
        const auto& beside = component->Object().Components();
        // Components of one object come in the order added, before those of its children.
        place.push_back(-int(beside.end() - std::ranges::find(beside, component)));
        placed.emplace_back(std::move(place), component);
    }
    std::ranges::sort(placed, {}, [](const auto& p) -> const auto& { return p.first; });
    for (size_t i = 0; i < placed.size(); ++i) components[i] = placed[i].second;
}

SceneObject* FindByName(std::string_view name) { return FirstInTree(NameIndex::Names().Find(name)); }
SceneObject* FindByTag(std::string_view tag) { return FirstInTree(NameIndex::Tags().Find(tag)); }

}
