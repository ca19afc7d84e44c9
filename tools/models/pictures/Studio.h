#pragma once

#include "tools/models/kit/Model.h"

namespace Models {

class Area;

// Draws models as the game's shaders do, but without the game: pictures of the world are then made once, with
// the models, and need no graphics device.
struct Studio {
    vec3 Eye{0, 1, -5};
    vec3 Looks;  // degrees
    float View = 22;
    vec4 Background;

    vec3 Sun = Rgb(0xfffbee), Shade = Rgb(0xb0aed6);
    vec4 Fog;  // its colour, and how much it covers at most
    vec2 FogRange{0, 1};
    SharedPicture SunMap, LampMap;

    Parts Shown;

    void Add(const Parts& parts, const Placement& placement = {});
    // With its light, seen as by the field's camera when the hero stands here.
    void Enter(const Area& area, vec3 hero = {});
    // From a little above, so that a ball around this point fills the picture's height.
    void Frame(vec3 middle, float radius, float tilt = 8);

    Picture Shoot(int width, int height) const;
};

// A soft spot on the ground.
Parts BlobShadow(float radius);

}
