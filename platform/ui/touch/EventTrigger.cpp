/*
 * Registers EventTrigger as a component; its methods are all defined inline.
 */
#include "platform/ui/touch/EventTrigger.h"

#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(EventTrigger);

}
