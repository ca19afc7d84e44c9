/*
 * Gives a warp point a line or a button as its view, depending on its type; an unknown type gets
 * neither, yet the no-entry setting is passed on regardless.
 */
#include "world/units/building/WarpViewFactory.h"

#include "platform/scene/Template.h"
#include "world/ecs/entities/ContextTemplateHolder.h"
#include "world/views/warp/Warp.h"

namespace World {

void WarpViewFactory::BuildView(Warp& warp, Types::WarpPointType warpPointType) const {
    if (warpPointType == Types::WarpPointType::Line) {
        warp.SetView(Need(Instantiate(Templates().WarpLine)->Get<WarpLine>()));
    } else if (IsKnown(warpPointType)) {
        warp.SetView(Need(Instantiate(Templates().WarpButton)->Get<WarpButton>()));
    }
    warp.DisplayNoEntry(DisplayNoEntry);
}

}
