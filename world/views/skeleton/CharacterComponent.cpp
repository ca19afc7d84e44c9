/*
 * Applies the COMPONENT macro to the body part, whose logic is in its header.
 */
#include "world/views/skeleton/CharacterComponent.h"

#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(CharacterComponent);

}
