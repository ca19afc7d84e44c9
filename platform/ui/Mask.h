#pragma once

#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace Platform {

// Cuts away what is drawn below its object outside its rectangle, and lets no finger hit it there.
class Mask final : public Component {
  public:
    // The radius of its corners.
    float radius = 0;
    // What the graphics of the object leave transparent is cut away too.
    bool byPicture = false;
    // Whether those graphics are themselves seen.
    bool showPicture = true;
    FIELDS(radius, byPicture, showPicture);
};

}
