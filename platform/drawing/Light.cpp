/*
 * Hands the light to the COMPONENT macro; its data stands in the header.
 */
#include "platform/drawing/Light.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(Light);

}
