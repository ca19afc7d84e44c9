#pragma once

#include <map>
#include <string>

#include "tools/models/kit/Mesh.h"

// What one can own and never meets in the field: only its picture is seen.
namespace Models {

// Light on what is smooth, and the breath of what is hot, have no outline.
struct Good {
    Mesh Shape, Gloss, Steam;
};

// By the addresses of their pictures below icons/.
std::map<std::string, Good> Ingredients();
std::map<std::string, Good> Dishes();
std::map<std::string, Good> Items();

Mesh Gloss(vec3 at, vec2 size, float roll = 25);

}
