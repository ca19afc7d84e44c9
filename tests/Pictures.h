#pragma once

#include <string>

#include "platform/drawing/pictures/Picture.h"

// Compares a drawn picture with tests/pictures/NAME.png, allowing for what rounding and another driver
// change. When they differ, or there is none yet, the drawn one is written to build/NAME.png: look at it, and
// copy it over if it is right.
void ExpectPicture(const Platform::Picture& drawn, const std::string& name);
