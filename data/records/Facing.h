#pragma once

#include "platform/core/Enum.h"

namespace World {

// Where a unit looks. The servers number the sides the other way round.
ENUM(Facing, (Left, 0), (Right, 1));

}
