#pragma once

#include <algorithm>
#include <concepts>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Result.h"
#include "platform/scene/Asset.h"
#include "platform/scene/SceneObject.h"

// Templates are trees of objects outside every scene, on which no hook ever runs. Their fields can be read
// before the first copy is made. docs/screens.md tells how they are written:
//
//     { "RowView": { "caption": "#Caption", "icon": "icons/apple.png" },
//       "children": [ { "name": "Caption", … }, { "template": "kit/Button", "name": "Ok" } ] }
//
// A data asset, such as a clip, may also stand right there in place of its address. Enumerations are written
// by name, and a missing field keeps its default.
namespace Platform {

Result<std::shared_ptr<SceneObject>> ReadTemplate(const std::string& file, std::string_view text,
                                                  AssetFinder& assets);

// An empty template, to be filled by code.
std::shared_ptr<SceneObject> MakeTemplate(std::string name);

// Where a copy stands.
struct Place {
    enum Kind { AsAuthored, Origin, KeepWorld, Given } kind = AsAuthored;
    glm::vec3 position{0, 0, 0};
    glm::quat rotation{1, 0, 0, 0};

    Place() = default;
    // AsAuthored: the template's local place below the parent. Origin: local zero, no rotation, the
    // template's scale. KeepWorld: the template's numbers as a place in the world.
    Place(Kind k) : kind(k) {}
    static Place At(const glm::vec3& position, const glm::quat& rotation = {1, 0, 0, 0}) {
        Place place(Given);
        place.position = position;
        place.rotation = rotation;
        return place;
    }
};

enum class Begin { Active, Inactive };

// A copy below the parent, or at the top of the active scene, with its created and enabled hooks run. What
// the original's fields name inside its tree, the copy's name inside the copy. An object in a scene can be
// the original too. Begin::Inactive: the copy is switched off and runs no hook until somebody activates it.
SceneObject* Instantiate(const SceneObject& original, SceneObject* parent = nullptr, const Place& place = {},
                         Begin begin = Begin::Active);

// Copies the object of a component, and gives the copy's component.
template <std::derived_from<Component> T>
T* Instantiate(const T& original, SceneObject* parent = nullptr, const Place& place = {},
               Begin begin = Begin::Active) {
    // Its place among those that are copied.
    const auto& beside = original.Object().Components();
    const auto index = std::count_if(beside.begin(), std::find(beside.begin(), beside.end(), &original),
                                     [](const Component* component) { return !component->IsDying(); });
    SceneObject* const copy = Instantiate(original.Object(), parent, place, begin);
    return ComponentAs<T>(copy->Components()[size_t(index)]);
}
template <class T>
T* Instantiate(const Asset<T>& original, SceneObject* parent = nullptr, const Place& place = {},
               Begin begin = Begin::Active) {
    return Instantiate(*original, parent, place, begin);
}

}
