/*
 * Swaps the shown view, destroying the former one unless it is the same object.
 */
#include "world/views/Harvest.h"

#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(Harvest);

void Harvest::SetView(SceneObject& view) {
    if (_view != &view) Destroy(_view);
    _view = view;
    view.AttachAt(*viewHolder);
}

}
