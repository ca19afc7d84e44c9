/*
 * Gives the factories their access to the world: its node store, its templates, and a root object
 * named after the factory's actual class.
 */
#include "world/ecs/core/Factory.h"

#include "platform/scene/SceneObject.h"
#include "world/ecs/core/Composition.h"

namespace World {

Factory::Factory(Composition& world) : nodesDB(world.NodesDB()), _world(world) {}

const ContextTemplateHolder& Factory::Templates() const { return _world.Templates(); }

SceneObject& Factory::CreateRoot() const { return *Create(ShortTypeName(typeid(*this)), &_world.Object()); }

}
