#pragma once

#include "tools/models/kit/Mesh.h"

// What stands about in the areas. Each has its foot at the origin and its best side to the viewer.
namespace Models {

constexpr int Timber = 0x74492f, Plank = 0xb98550, Ivory = 0xfff3d6, Gold = 0xffc84a, Iron = 0x3c4660;

struct Leaves {
    int Dark, Light;
};
enum class Seen { Near, FromAfar };

// Balls whose normals lean to those of the whole, and loose leaves that break the outline.
Mesh Crown(vec3 size, Leaves colors, int balls, int leavesEach, int corners = 8);
Mesh Tree(Leaves colors, Seen seen, float tall = 1);
Mesh Bush(Leaves colors);
Mesh Rock(vec3 size, int stone, int moss);
// With a flat top to stand on.
Mesh RockShelf(vec3 size, int stone, int top);
// With a way into the dark.
Mesh CaveMouth(int stone, int moss);
Mesh Toadstool(int cap);
Mesh Crystals(int color);
Mesh FallenLog();
// The ribs of a dragon that lay down here long ago.
Mesh Ribs();

struct HousePlan {
    float Width = 3.2f;
    int Floors = 1;
    int Roof = 0xe0664b;
    int Awning = 0;  // the colour of its stripes, if it has one
};
Mesh House(const HousePlan& plan);
Mesh Fence(int posts);
Mesh Barrel();
Mesh FruitCrate(int fruit);
Mesh Stall(int stripes, int fruit);
Mesh Signpost();
Mesh LampPost();
Mesh Bunting(vec3 from, vec3 to);
Mesh Fountain();
Mesh Tower(int roof);
Mesh Stage(vec3 size);
Mesh Windmill();
// Around their axle, which is here on the mill.
Mesh WindmillSails();
const vec3 WindmillAxle(0, 4.4f, -1.7f);
Mesh Lighthouse();
Mesh Ship();

}
