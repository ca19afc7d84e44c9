/*
 * Passes a state on to the components beside a control that show it; without any, nothing happens.
 */
#include "ui/widgets/ControlState.h"

namespace Tovanel::UI {

void ShowBeside(const Platform::SceneObject& object, ControlState state, bool instant) {
    for (ShowsControlState* look : object.GetAll<ShowsControlState>()) look->ShowControlState(state, instant);
}

}
