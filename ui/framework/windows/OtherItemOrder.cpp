/*
 * Registers the edge that starts its window first and then hands it the item order.
 */
#include "ui/framework/windows/OtherItemOrder.h"

namespace Tovanel::UI {

COMPONENT(OpenOtherTransition);

}
