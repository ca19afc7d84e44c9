/*
 * Hands EventTrigger to the COMPONENT macro and defines nothing else.
 */
#include "platform/ui/EventTrigger.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(EventTrigger);

}
