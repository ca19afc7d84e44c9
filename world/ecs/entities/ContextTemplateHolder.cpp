/*
 * Declares the template holder to the scene platform as a component.
 */
#include "world/ecs/entities/ContextTemplateHolder.h"

#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(ContextTemplateHolder);

}
