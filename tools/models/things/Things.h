#pragma once

#include "tools/models/kit/Mesh.h"

// What is found in the field.
namespace Models {

Mesh TomatoBush();
Mesh PepperBush();
Mesh SaltRock();
Mesh MushroomRing();
// With the shadow of a fish in it.
Mesh Pond();
// Held as a weapon is; its line hangs when it points 55 degrees forwards.
Mesh FishingRod();

// On its three legs, full of stew.
Mesh CookingPot();

enum class Rarity { Common, Silver, Gold, Platinum, Rainbow };
constexpr const char* RarityNames[] = {"Common", "Silver", "Gold", "Platinum", "Rainbow"};
// One unit wide. `open` runs from 0 to 1.
Mesh TreasureBox(Rarity rarity, float open);

}
