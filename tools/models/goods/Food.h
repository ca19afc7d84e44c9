#pragma once

#include "tools/models/kit/Mesh.h"

// What is cooked and what lies beside it. All look to the left.
namespace Models {

constexpr int Leaf = 0x62b04a, Sprout = 0x8ed85a, TomatoRed = 0xf04a38, Bone = 0xfff3d6, Butter = 0xffe880;

Mesh Fish(int back, int belly, int fins);
Mesh Shrimp(int shell, int stripes);
Mesh Pepper(float bend);
Mesh Cabbage();
Mesh HalfLemon();
Mesh Drumstick();
Mesh Plate(float radius, int rim);
// A flat thing of this height on the ground.
Mesh Slab(const std::vector<vec2>& edge, float high, Tone top, Tone side);

}
