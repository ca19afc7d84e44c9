#pragma once

#include "platform/core/Enum.h"

namespace Platform {

// Where in an area something stands, row by row from the upper left.
ENUM(TextAnchor, (UpperLeft, 0), (UpperCenter, 1), (UpperRight, 2), (MiddleLeft, 3), (MiddleCenter, 4),
     (MiddleRight, 5), (LowerLeft, 6), (LowerCenter, 7), (LowerRight, 8));

}
