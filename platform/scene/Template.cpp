/*
 * Copies a tree of objects below a parent or into the active scene, and gives other code ways into
 * TemplateCopy. Instantiate first builds the whole copy with no parent and no scene, then lets its
 * objects enter the scene, links the copy to its parent and sets its place. Activity is followed
 * last, when the tree stands complete.
 */
#include "platform/scene/Template.h"

#include "platform/scene/TemplateCopy.h"

namespace Platform {

SceneObject* Details::CopyOf(const SceneObject* object) { return TemplateCopy::CopyOf(object); }
Component* Details::CopyOf(const Component* component) { return TemplateCopy::CopyOf(component); }
std::shared_ptr<SceneObject> Details::TopOfTemplate(const std::shared_ptr<void>& found) {
    return std::static_pointer_cast<SceneObject>(found);
}

std::shared_ptr<SceneObject> MakeTemplate(std::string name) { return TemplateCopy::NewTop(std::move(name)); }

SceneObject* Instantiate(const SceneObject& original, SceneObject* parent, const Place& place, Begin begin) {
    Scene* const scene = parent ? parent->GetScene() : ActiveScene().get();
    SceneObject* const copy = TemplateCopy::CopyTree(original, nullptr, nullptr);
    if (begin == Begin::Inactive) TemplateCopy::SwitchOff(*copy);
    const glm::vec3 position = copy->LocalPosition();
    const glm::quat rotation = copy->LocalRotation();
    for (SceneObject* object : copy->Children(true, true))
        Hooks::EnterScene(*object, scene, parent && parent->IsDying());
    TemplateCopy::Place(*copy, parent, scene);
    if (place.kind == Place::Origin || place.kind == Place::Given) {
        copy->SetLocalPosition(place.position);
        copy->SetLocalRotation(place.rotation);
    }
    if (parent && place.kind == Place::KeepWorld) {
        copy->SetWorldRotation(rotation);
        copy->SetWorldPosition(position);
        const glm::vec3 above = parent->WorldScale();
        // Dividing cancels the parent's scale: below a parent scaled by 2, a scale of 1 becomes
        // 0.5. A zero on one axis can't be divided by, so the scale then stays.
        if (above.x != 0 && above.y != 0 && above.z != 0) copy->SetLocalScale(copy->LocalScale() / above);
    }
    Hooks::FollowActivity({&copy, 1});
    return copy;
}

}
