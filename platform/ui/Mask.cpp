/*
 * Registers the mask as a component; its class has only fields and no further code.
 */
#include "platform/ui/Mask.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(Mask);

}
