#pragma once

#include <string>
#include <vector>

#include "tools/pack/Item.h"

namespace Platform {
class SceneObject;
}

namespace Pack {

// Looks at what a template leaves until the player goes there: its nodes, the classes of its edges, and the
// references inside its lists. What it seeks in other assets and offers to them is noted in the item. Gives
// what is wrong, each with its file and line.
std::vector<std::string> CheckScreen(Item& item, Platform::SceneObject& top);

}
