#pragma once

#include <map>
#include <string>

#include "tools/models/kit/Mesh.h"

namespace Models {

// By class and row, as "Sword101". The hand is at the origin; they point up, with their edge to the viewer.
const std::map<std::string, Mesh>& Weapons();

}
