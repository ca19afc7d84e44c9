/*
 * Removes a node's entity, then destroys its scene object, which is fetched first while the node
 * can still be read.
 */
#include "world/ecs/entities/SceneComponents.h"

namespace World {

void SceneNode::DestroyEntity() {
    const Ref<Platform::SceneObject> object = SceneObject ? &SceneObject->GetSceneObject() : nullptr;
    RemoveEntity();
    Destroy(object);
}

}
