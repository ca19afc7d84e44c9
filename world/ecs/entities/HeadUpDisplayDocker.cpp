/*
 * Sets the height of a docker's root, and writes the position only when the height differs.
 */
#include "world/ecs/entities/HeadUpDisplayDocker.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"

namespace World {

void SetRootHeight(const Ref<SceneObject>& root, float y) {
    if (!root || root->ChildCount() == 0) return;
    const glm::vec3 place = root->LocalPosition();
    // Only y changes; x and z stay.
    if (place.y != y) root->SetLocalPosition({place.x, y, place.z});
}

COMPONENT(HeadUpDisplayDockerImplementer);

}
