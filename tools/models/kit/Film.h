#pragma once

#include "tools/models/kit/Picture.h"

namespace Models {

constexpr int FilmRate = 24;

// A WebM file without sound. Asks for its frames from 0 to 1.
std::string Film(int width, int height, float seconds, const std::function<Picture(float part)>& frame);

}
